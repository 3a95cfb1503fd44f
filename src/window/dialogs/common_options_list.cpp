/*
 * Builds a column of action buttons aimed at one target and carries out the one that is tapped.
 * PlayerOption::all() ties the parts together: setDataList looks ids up in it to make the buttons,
 * and a tapped button looks its func_name up in it to find the member function to run. Each button
 * keeps its own copy of the target. The actions change nothing here themselves; they send a
 * request through a controller, fire an event or open the contact panel, some after a question.
 * After the action the button's callback runs, which hides the menu.
 */
#include "window/dialogs/common_options_list.h"

#include "core/events.h"
#include "core/modules.h"
#include "core/translation.h"
#include "services/constants.h"
#include "services/event_ids.h"
#include "services/features.h"
#include "services/path_tool.h"
#include "services/tips_format.h"
#include "window/dialogs/common_alert.h"

namespace quest {

namespace {

constexpr double WIDTH = 186, EMPTY_HEIGHT = 50;
constexpr double BUTTON_WIDTH = 161, BUTTON_HEIGHT = 59;
constexpr double ABOVE = 10, BELOW = 8; // the buttons

// The numbers are keys into data_position of GuildData and are also what changeMemberPosition
// gets, so LEADER, VICE_LEADER and MEMBER have to stay 1, 2 and 3 as long as that table counts
// this way.
enum GuildPosition { LEADER = 1, VICE_LEADER, MEMBER };

// The question is translated first and its %s are filled afterwards, so it has to be the
// untranslated template, with as many %s as there are names. Cancelling has no callback, so
// declining sends nothing.
void ask(std::string_view question, Args names, std::function<void()> confirmed) {
    CommonAlert::show({.message = tipsFormat(TI18N(question), names),
                       .confirm_label = TI18N("確定"),
                       .confirm_callback = [confirmed = std::move(confirmed)](Args) { confirmed(); },
                       .cancel_label = TI18N("取消")});
}

/// Nothing for a position that there isn't.
Value positionName(int position) {
    // The table may be absent; appoint takes the resulting nothing as a reason not to ask at all.
    const Table* guild = config("GuildData");
    return guild ? guild->get("data_position")[position]["name"] : Value();
}

}

const std::vector<PlayerOption>& PlayerOption::all() {
    using Button = CommonOptionsListBtn;
    // The ids are not positions in this vector: 11 is absent, so id 12 stands in the eleventh
    // place. That is why find searches by id. An id is what callers of setDataList pass, and func
    // is what a button is given, so changing either breaks those who use it.
    static const std::vector<PlayerOption> OPTIONS = {
        {1, "check_role", "查看信息", &Button::check_role},
        {2, "summon_member", "召喚隊友", &Button::summon_member},
        {3, "expel_member", "請離隊友", &Button::expel_member},
        {4, "promote_leader", "升為隊長", &Button::promote_leader},
        {5, "replace_leader", "頂替隊長", &Button::replace_leader},
        {6, "afk_team", "暫離隊伍", &Button::afk_team},
        {7, "return_team", "回到隊伍", &Button::return_team},
        {8, "dissolve_team", "解散隊伍", &Button::dissolve_team},
        {9, "exit_team", "退出隊伍", &Button::exit_team},
        {10, "order_member", "督促準備", &Button::order_member},
        {12, "set_leader", "任命盟主", &Button::set_leader},
        {13, "set_assistant", "任命副盟主", &Button::set_assistant},
        {14, "set_member", "設置成員", &Button::set_member},
        {15, "add_friend", "加為好友", &Button::add_friend},
        {16, "kick_guild", "踢出聯盟", &Button::kick_guild},
        {17, "impeach_leader", "彈劾盟主", &Button::impeach_leader},
        {18, "talk_with", "發起私聊", &Button::talk_with},
        {19, "exit_guild", "退出聯盟", &Button::exit_guild},
    };
    return OPTIONS;
}

// The pointer stays valid for good, since the table is built once and is constant. Null means that
// the id has no action.
const PlayerOption* PlayerOption::find(int id) {
    const auto option = std::ranges::find(all(), id, &PlayerOption::id);
    return option == all().end() ? nullptr : &*option;
}

// The label is shown as it is given, so the caller translates it. The node and its inner button
// get the same size, with the button in the middle, so the area that reacts to a tap fills the
// node.
CommonOptionsListBtn::CommonOptionsListBtn(const OptionsButtonOptions& options)
    : func_name(options.func_name), target(options.target), call_back(options.callback) {
    const Size size = {options.width, options.height};
    setContentSize(size);
    setAnchor({0.5, 0.5});
    setTouchEnabled(true);
    setCascadeOpacity(true);
    if (options.parent) options.parent->addChild(this);
    button = createButton({.parent = this,
                           .label = options.label,
                           .x = size.width / 2,
                           .y = size.height / 2,
                           .size = size,
                           .normal = PathTool::getResFrame("common", "common_1027"),
                           .font_size = 25});
    registerEvent();
}

void CommonOptionsListBtn::registerEvent() {
    if (!button) return;
    // The listener is bound to the life of this node, because tapped uses its members. Just the
    // end of a touch counts, so one tap runs the action once.
    button->addTouchEventListener(whileAlive(this, [this](Node&, const Touch& touch) {
        if (touch.phase == Touch::ENDED) tapped();
    }));
}

void CommonOptionsListBtn::DeleteMe() {
    removeAllChildren();
    removeFromParent();
}

void CommonOptionsListBtn::tapped() {
    // A func_name that is not in the table runs no action, yet the callback below still runs and
    // the menu closes.
    const auto option = std::ranges::find(PlayerOption::all(), func_name, &PlayerOption::func);
    if (option != PlayerOption::all().end()) (this->*option->run)();
    // Calls a copy, so the function stays alive while it runs even if it replaces call_back or
    // removes the button.
    if (const auto callback = call_back) callback();
}

void CommonOptionsListBtn::summon_member() {
    if (target) TeamController::getInstance().send_13214(target->rid, target->srv_id);
}
void CommonOptionsListBtn::expel_member() {
    if (target) TeamController::getInstance().send_13211(target->rid, target->srv_id);
}
void CommonOptionsListBtn::promote_leader() {
    if (target) TeamController::getInstance().send_13209(target->rid, target->srv_id);
}
// Sends no target, as the request carries no arguments; it therefore works on a button without one
// too.
void CommonOptionsListBtn::replace_leader() {
    TeamController::getInstance().send_13256();
}
void CommonOptionsListBtn::afk_team() {
    TeamController::getInstance().send_13213();
}
void CommonOptionsListBtn::return_team() {
    TeamController::getInstance().send_13217();
}
void CommonOptionsListBtn::dissolve_team() {
    TeamController::getInstance().send_13226();
}
void CommonOptionsListBtn::exit_team() {
    TeamController::getInstance().send_13210();
}
void CommonOptionsListBtn::order_member() {
    if (target) TeamController::getInstance().send_13294(target->srv_id, target->rid);
}

// Shared by the three guild appointments. The question needs two %s, first for the player's name
// and then for the position's: set_assistant passes 2, so the second becomes the name that
// GuildData has for position 2. Without a target or a known position no question appears.
void CommonOptionsListBtn::appoint(int position, std::string_view question) {
    const Value name = positionName(position);
    if (!target || name.isNothing()) return;
    // The answer may come when the menu is long gone, so the callback holds its own copy of the
    // target rather than this button.
    ask(question, {target->name, name}, [target = *target, position] {
        GuildController::getInstance().changeMemberPosition(target.rid, target.srv_id, position);
    });
}
void CommonOptionsListBtn::set_leader() {
    appoint(LEADER, "確定任免 %s 為 %s 嗎?現在反悔還來得及!");
}
void CommonOptionsListBtn::set_assistant() {
    appoint(VICE_LEADER, "確定任免 %s 為 %s 嗎?");
}
void CommonOptionsListBtn::set_member() {
    appoint(MEMBER, "確定將 %s 降職為 %s 嗎?");
}

void CommonOptionsListBtn::kick_guild() {
    if (!target) return;
    // Takes a copy of the target for the same reason as appoint does.
    ask("確定將 %s 踢出聯盟嗎? 真是狠心的盟主啊!", {target->name}, [target = *target] {
        GuildController::getInstance().requestKickOutMember(target.rid, target.srv_id);
    });
}
void CommonOptionsListBtn::exit_guild() {
    // Concerns the player's own membership, hence no names to fill in and no check for a target.
    ask("確定要退出聯盟嗎?給你機會考慮清楚", {}, [] { GuildController::getInstance().requestExitGuild(); });
}

void CommonOptionsListBtn::add_friend() {
    if (target) GlobalEvent::getInstance().Fire(FriendEvent::FRIEND_ADD, target->srv_id, target->rid);
}
void CommonOptionsListBtn::talk_with() {
    if (!target) return;
    // The server decides in which friend group the chat opens: friends for a target on the same
    // one, cross_friend for others.
    const bool is_near = RoleController::getInstance().isTheSameSvr(target->srv_id);
    ContactController::getInstance().openContactPanel(
        ContactTypeConst::friends, {target->rid, target->srv_id},
        is_near ? FriendGroupType::friends : FriendGroupType::cross_friend);
}

// Without an anchor the menu is centred on its position; without a position it stays where a new
// node is. It is 186 by 50 until setDataList gives it buttons.
CommonOptionsList::CommonOptionsList(Node* parent, std::optional<Point> anchor,
                                     std::optional<Point> position) {
    setContentSize({WIDTH, EMPTY_HEIGHT});
    if (parent) parent->addChild(this);
    setAnchor(anchor.value_or(Point{0.5, 0.5}));
    if (position) setPosition(*position);
}

void CommonOptionsList::DeleteMe() {
    btn_list.clear();
    removeAllChildren();
    removeFromParent();
}

void CommonOptionsList::setDataList(const std::vector<int>& ids, const std::optional<OptionsTarget>& target) {
    // Returns before anything is touched, so buttons from an earlier call stay as they were.
    if (ids.empty() || !target) return;
    // Counts just the ids that the loop below makes a button for, or the height would leave gaps.
    // For {1, 11, 18} that is 2, and the height is 10 + 2 * 59 + 8 = 136. An id given twice counts
    // twice and gets two buttons.
    const auto count = std::ranges::count_if(ids, [](int id) { return PlayerOption::find(id) != nullptr; });
    setContentSize({WIDTH, ABOVE + count * BUTTON_HEIGHT + BELOW});
    // The background is made on the first call and merely resized on later ones.
    if (!container) {
        container = createScale9Sprite(PathTool::getResFrame("common", "common_90005"), 0, 0,
                                       LOADTEXT_TYPE_PLIST, this);
        container->setAnchor({0, 0});
    }
    container->setContentSize(contentSize());

    // The old buttons go first, since a call replaces the menu's content. A handle can be empty if
    // its button has been removed elsewhere.
    for (const auto& button : std::exchange(btn_list, {}))
        if (button) button->DeleteMe();
    // The middle of the topmost button. With three buttons the height is 195, so they sit at
    // 155.5, 96.5 and 37.5, and the last one ends at 8, which is BELOW.
    double y = contentSize().height - ABOVE - BUTTON_HEIGHT / 2;
    for (const int id : ids) {
        const PlayerOption* option = PlayerOption::find(id);
        if (!option) continue;
        const auto button = make<CommonOptionsListBtn>(
            OptionsButtonOptions{.parent = this,
                                 .func_name = std::string(option->func),
                                 .label = TI18N(option->name),
                                 .target = target,
                                 .width = BUTTON_WIDTH,
                                 .height = BUTTON_HEIGHT,
                                 .callback = whileAlive(this, [this] { setVisible(false); })});
        // The menu is hidden by the callback, not removed, so its owner has to show it again or
        // call DeleteMe.
        button->setPosition({WIDTH / 2, y});
        btn_list.push_back(button);
        y -= BUTTON_HEIGHT;
    }
}

void publishCommonOptionsList(Names& names) {
    auto button = names.type<CommonOptionsListBtn, Node>("CommonOptionsListBtn");
    // Publishes each action under its func, so a new entry in the table needs no further line
    // here.
    for (const PlayerOption& option : PlayerOption::all()) button.method(option.func, option.run);
    button.constructor<OptionsButtonOptions>()
        .field("func_name", &CommonOptionsListBtn::func_name)
        .field("target", &CommonOptionsListBtn::target)
        .field("call_back", &CommonOptionsListBtn::call_back)
        .field("button", &CommonOptionsListBtn::button)
        .method("registerEvent", &CommonOptionsListBtn::registerEvent)
        .method("getSize", &CommonOptionsListBtn::getSize)
        .method("DeleteMe", &CommonOptionsListBtn::DeleteMe);

    // Keyed by the same ids that setDataList takes. The names are translated at this point, once,
    // and not again when they are read.
    const auto actions = make<Table>();
    for (const PlayerOption& option : PlayerOption::all())
        actions->set(option.id, Table::record({{"func", option.func}, {"name", TI18N(option.name)}}));
    names.type<CommonOptionsList, Node>("CommonOptionsList")
        .constructor<Node*, std::optional<Point>, std::optional<Point>>()
        .value("TypeName", actions)
        .property("width", [](CommonOptionsList& list) { return list.contentSize().width; })
        .property("height", [](CommonOptionsList& list) { return list.contentSize().height; })
        .value("btn_width", BUTTON_WIDTH)
        .value("btn_height", BUTTON_HEIGHT)
        .field("container", &CommonOptionsList::container)
        .method("setDataList", &CommonOptionsList::setDataList)
        .method("registerEvent", [](CommonOptionsList&) {})
        .method("DeleteMe", &CommonOptionsList::DeleteMe);
}

}
