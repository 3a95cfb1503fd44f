/*
 * Draws numbers as rows of sprites, and puts the drawing off until the glyph sheet is there. A
 * number keeps its latest value and asks its sheet to show it: a loaded sheet draws at once,
 * another queues the number, starts the load and draws the queue when that ends. Numbers of the
 * battle styles leave the release of their shared sheet to CommonNumClearRes, while the others
 * release their own.
 */
#include "window/widgets/common_num.h"

#include "platform/graphics/sheets.h"

#include <algorithm>

namespace quest {

/// A sheet of glyphs, and the numbers that wait for it.
class NumSheet : public Object {
public:
    explicit NumSheet(std::string name) : name(std::move(name)) {}

    void show(CommonNum& number) {
        if (is_completed_) return number.drawLatest();
        // A number that is set twice before the load ends waits once, and is then drawn with its
        // latest value.
        if (std::ranges::find(waiting_, Handle(&number)) == waiting_.end()) waiting_.push_back(&number);
        if (!loader_) load();
    }
    void forget(CommonNum& number) { std::erase(waiting_, Handle(&number)); }
    void release() {
        if (loader_) loader_->DeleteMe();
        loader_ = nullptr;
        is_completed_ = false;
    }

    const std::string name;

private:
    void load() {
        loader_ = make<ResourcesLoad>();
        loader_->addDownloadList(PathTool::getPlistImgForDownLoad("num", name), ResourcesType::plist,
                                 whileAlive(this, [this] { loaded(); }));
    }
    void loaded() {
        is_completed_ = true;
        // Drawing runs callbacks that may bring numbers back to show, so the queue is emptied
        // before the loop. With is_completed_ already set, those are drawn at once.
        for (const Handle<CommonNum>& number : std::exchange(waiting_, {}))
            if (number) number->drawLatest();
    }

    Ref<ResourcesLoad> loader_;
    bool is_completed_ = false;
    std::vector<Handle<CommonNum>> waiting_;
};

namespace {

constexpr int BATTLE_STYLES[] = {2, 4, 7, 19, 20, 24, 25, 27};

struct BattleNumSheet : NumSheet {
    BattleNumSheet() : NumSheet("battle_num") {}
};

bool isBattleStyle(int type) {
    return std::ranges::count(BATTLE_STYLES, type) > 0;
}

Ref<NumSheet> sheetOf(int type) {
    if (isBattleStyle(type)) return &Game::current().the<BattleNumSheet>();
    return make<NumSheet>("type" + std::to_string(type));
}

std::string glyphName(char character) {
    switch (character) {
    case '+':
        return "add";
    case '-':
        return "sub";
    case '/':
        return "bias";
    case '.':
        return "point";
    case ':':
        return "mao";
    case 's':
        return "txt_cn_step";
    case 'g':
        return "txt_cn_go";
    default:
        return {character};
    }
}

}

CommonNum::CommonNum(const CommonNumOptions& options)
    : type_(options.type), space_(options.space), sheet_(sheetOf(options.type)) {
    setAnchor(options.anchor);
    setCascadeOpacity(true);
    if (options.parent) options.parent->addChild(this);
    // If the options hold no number this returns early, and the load waits for the first setNum.
    setNum(options.num);
}

CommonNum::~CommonNum() {
    if (!isBattleStyle(type_)) sheet_->release();
}

void CommonNum::DeleteMe() {
    sprites_.clear();
    removeAllChildren();
    // Otherwise a load that ends later would draw into this number again, if something still holds
    // it.
    sheet_->forget(*this);
    if (!isBattleStyle(type_)) sheet_->release();
    removeFromParent();
}

void CommonNum::setNum(const Value& num, std::optional<bool> add_type) {
    if (num.isNothing()) return;
    num_ = num;
    add_type_ = add_type;
    sheet_->show(*this);
}

void CommonNum::setOfficialNum(const Value& num, std::optional<bool> add_type) {
    std::string text = toText(num);
    if (add_type) text.insert(0, *add_type ? "+" : "-");
    while (sprites_.size() < text.size()) addChild(sprites_.emplace_back(make<Sprite>()));

    double x = 0, tallest = 0;
    for (size_t index = 0; index < text.size(); ++index) {
        Sprite& sprite = *sprites_[index];
        sprite.setImage(glyph(text[index]));
        const bool is_point = text[index] == '.'; // stands at the foot of the glyphs before it
        sprite.setAnchor({0, is_point ? 0 : 0.5});
        // Behind glyphs 30 high, the foot of the point is at -15, level with theirs.
        sprite.setPosition({x, is_point ? -tallest / 2 : 0});
        x += sprite.contentSize().width + space_;
        tallest = std::max(tallest, sprite.contentSize().height);
    }
    for (size_t index = 0; index < sprites_.size(); ++index) sprites_[index]->setVisible(index < text.size());
    // The width counts the space after the last glyph too: three glyphs 20 wide with a space of 1
    // make 63.
    setContentSize({x, tallest});
    // The copy keeps the function alive if it sets another callback while it runs.
    if (const auto callback = call_back_) callback();
}

Image CommonNum::glyph(char character) const {
    // Style 4 and '5' give "type4_5" from the sheet "battle_num"; style 1 and '+' give "type1_add"
    // from the sheet "type1".
    const std::string name = "type" + std::to_string(type_) + "_" + glyphName(character);
    return theSheets().frame(PathTool::getResFrame("num", name, false, sheet_->name));
}

void CommonNumClearRes() {
    Game::current().the<BattleNumSheet>().release();
}

void publishCommonNum(Names& names) {
    names.type<CommonNum, Node>("CommonNum")
        .constructor<CommonNumOptions>()
        .method("setNum", &CommonNum::setNum)
        .method("setOfficialNum", &CommonNum::setOfficialNum)
        .method("setCallBack", &CommonNum::setCallBack)
        .method("DeleteMe", &CommonNum::DeleteMe);
    names.function("CommonNumClearRes", CommonNumClearRes);
}

}
