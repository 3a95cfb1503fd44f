// Everything that is published, used in ways that nobody meant. An error is a proper answer; the sanitizers
// watch for anything worse. What is published later is found here by itself.
#include "fixture.h"

#include "battle/publish.h"
#include "core/log.h"
#include "gm/inspectors/variable_list.h"
#include "gm/scripting/script.h"
#include "platform/nodes/sprite.h"
#include "runtime/helpers/factories.h"
#include "window/view/base_view.h"

#include <cmath>
#include <map>

namespace quest {
namespace {

/// What the arguments of a call are like.
struct Mood {
    // Printed with a failure, to tell which arguments led to it.
    const char* name;
    // Where this or the text has no value, the argument made from it is an empty one.
    std::optional<double> number;
    std::optional<std::string> text;
    /// Whether a callback ends the object that calls it.
    bool is_hostile = false;
};

// GoogleTest finds this by its name and parameter; without it a failure would show the bytes of
// the struct.
void PrintTo(const Mood& mood, std::ostream* out) {
    *out << mood.name;
}

// The numbers are chosen for what arithmetic makes of them: 1e308 is still finite but overflows
// when multiplied by ten, and a comparison with NaN is false, so a check such as x < 0 lets it
// pass. The texts go from empty over 300 digits to one with steps up in a path, a byte that is no
// valid UTF-8, format signs and tags that are not closed.
const Mood MOODS[] = {
    {"Missing"},
    {"Ordinary", 1, "common_1028"},
    {"Hostile", 1, "common_1028", true},
    {"Zero", 0, ""},
    {"Negative", -1e308, "../..//\xff%s%n<div href=<img src=E/>"},
    {"Huge", 1e308, std::string(300, '9')},
    {"NoNumber", std::nan(""), "/"},
};

/// Objects as they are in the middle of play, beside those that `New` makes.
constexpr const char* IN_USE[] = {
    "return CommonAlert.show('text', 'yes', call, 'no', call, 2, call, {timer = 2})",
    "local view = BaseView.New()  view.is_full_screen = false  view.tab_info_list = rows()  view:open()  "
    "return view",
    "local view = BaseView.New()  view.is_full_screen = false  view.tab_info_list2 = rows()  view:open()  "
    "return view",
    "local view = CommonExplainWindow.New({openCommonExplainView = call})  view:open(rows())  return view",
    "local widget = UITemplate.New()  widget:InitTemplateInfo(stage, 'csb/common/common_tab_btn.csb')  "
    "return widget",
    "local list = CommonScrollViewLayout.New({parent = stage, setting = {item_class = Item, need_dynamic = "
    "true, "
    "once_num = 9}})  list:setData(rows(), call)  return list",
    "local list = CommonScrollViewSingleLayout.New({parent = stage, setting = {once_num = 9}})  "
    "for kind, handler in ipairs({call, function() call()  return Node.New() end, function() call()  return "
    "9 end}) do "
    "list:registerScriptHandlerSingle(handler, kind) end  list:reloadData()  return list",
    "local pages = CustomPageView.New({width = 90, height = 90}, true, true)  "
    "pages:addCreatePageCallBack(call)  "
    "pages:addTurnCallBack(call)  pages:MoveFadeIn()  pages:setViewData(rows())  return pages",
    "return TabSelectBar.New({parent = stage, tabs = rows(), on_change = call})",
    "return RadioGroup.New({parent = stage, entries = rows(), on_change = call})",
    "local bar = CommonSubBtnList.New({parent = stage, on_select = call})  bar:setData(rows())  return bar",
    "local box = CustomCombox.New(stage)  box:setSkinType(1)  box:addCallBack(call)  "
    "box:setComboxArray(rows())  return box",
    "local menu = CommonOptionsList.New(stage)  menu:setDataList({1, 19}, {rid = 1})  return menu",
    "local button = createButton({parent = stage, normal = 'common_1017'})  "
    "button:addTouchEventListener(call)  return button",
    "local text = createRichLabel()  text:setString('<div href=a>link</div>')  "
    "text:addTouchLinkListener(call)  return text",
    "local head = PlayerHead.New()  head:setLev(1)  head:showOnline(true)  head:addCallBack(call)  return "
    "head",
    "local unit = SpineRenderer.New({x = 1, y = 1}, 'H99999')  unit:addToLayer(stage)  unit:setupUI(2)  "
    "return unit",
    "local unit = SpineRenderer.New({x = 1, y = 1}, {spine_type = 4})  unit:showElfinSkillIcon({{pos = 1}})  "
    "return unit",
    "DebugValue:add('a', {}, call, call, {{}})  local panel = DebugValue:create()  return panel",
    "local editor = GmAdjustConfigPanel.New()  editor:showChangeLayer(true, {rows()[1]})  "
    "editor:showChangeCfgListByKey(1)  return editor",
    "return createScrollView(90, 90, 0, 0)",
    "return createEditBox()",
    "return createLoadingBar().bar",
    "return CustomPageView.New({width = 90, height = 90}).page_view",
    "return BackPackItem.new()",
};

using Functions = std::map<std::string, Value>;

void addFunctions(Functions& found, const Value& owner) {
    eachEntry(owner, [&](const Value& name, const Value& member) {
        // A name that is there already is kept. As the object comes first and then its classes
        // from the nearest up, an overriding method wins over the one it overrides.
        if (member.function()) found.emplace(toText(name), member);
    });
}

/// Of a table, or of an object and all its classes.
Functions functionsOf(const Value& owner) {
    Functions found;
    addFunctions(found, owner);
    // For a plain table there is no type, so only its own entries count.
    for (Class* type = owner.object() ? owner.object()->type() : nullptr; type; type = type->super.get())
        addFunctions(found, type);
    return found;
}

/// The argument that an error blames, counted from 0.
std::optional<size_t> blamed(std::string_view message) {
    constexpr std::string_view MARK = "bad argument #";
    if (!message.starts_with(MARK)) return std::nullopt;
    // The number ends at the first character that is no digit, and "bad argument #3" gives 2.
    return std::stoul(std::string(message.substr(MARK.size()))) - 1;
}

// Makes objects by named makers and calls whatever functions they have with arguments of the
// current mood. Errors are caught and handed to heard, so a test fails only by its own
// expectations or by a crash. The object made last is kept as victim, for the callback that ends
// it in the middle of its own call.
class MisuseTest : public GmTest, public testing::WithParamInterface<Mood> {
protected:
    MisuseTest() {
        publishBattle(game.names);
        // The results are dropped; what counts is that each name has been asked for once before
        // the names are walked.
        for (const auto [name, path] : *theModules().files)
            if (!name.text().starts_with("Config_")) game.names.get(name);
        theScreen().setFrameSize({18, 32}); // it is drawn after every call
        game.the<Log>().write = [](std::string_view) {};
        // Errors from timers and guarded calls are listened to like those of direct calls and do
        // not end the test.
        theClock().on_error = [this](const std::exception& failure) { heard(failure.what()); };
        theScreen().scene()->addChild(stage);
        // The snippets above refer to the stage by this name.
        game.names.set("stage", stage);
        game.names.function("call", [this] {
            // The victim is cleared before it is ended, so that a callback called during the
            // ending does not end it a second time. The reference handed over keeps the object
            // alive until that is done.
            if (GetParam().is_hostile) end(std::exchange(victim, nullptr));
        });
        game.the<Script>().time_limit = 100;
        // Item takes call as its methods at this moment, so call has to be set before; the
        // snippets in turn need rows and Item.
        game.the<Script>().run(
            "function rows() return {{index = 1, label = 'a', title = 'a', desc = 'a', status = true, width "
            "= 9, height = 9}, "
            "{index = 2, label = 'b', title = 'b', desc = 'b', status = true, width = 9, height = 9}} end  "
            "Item = BaseClass(CommonScrollItem)  Item.setData = call  Item.suspendAllActions = call");
    }
    // Runs before any destructor, so views and nodes go while the game is still there.
    void TearDown() override { clear(); }

    /// Every way to make an object, by what it is called in a failure.
    std::map<std::string, std::function<Value()>> makers() {
        std::map<std::string, std::function<Value()>> all;
        // The snippet is run anew at each call, which gives every test an object of its own.
        for (const char* code : IN_USE) all[code] = [this, code] { return game.the<Script>().run(code); };
        eachEntry(&game.names, [&](const Value& name, const Value& type) {
            // Begins without arguments and fills in only what is refused. The mood is a fixed one,
            // so the same classes are found whatever mood is being tested.
            const auto construct = [this, type] { return call(type["New"], {}, Mood{"", 1, "a"}, NOTHING); };
            // Each class is tried once here, and those that give nothing are left out.
            if (type.object<Class>() && construct()) all[toText(name) + ".New()"] = construct;
        });
        // Removes what the trials above have left on the stage and in the layers.
        clear();
        return all;
    }
    Ref<Object> make(const std::function<Value()>& maker) {
        const Ref<Object> object = maker().object();
        // A node without a parent goes onto the stage, so that it is part of the scene while it is
        // used. Those that have found their place already stay there.
        if (auto* node = dynamic_cast<Node*>(object.get()); node && !node->parent()) stage->addChild(node);
        return victim = object;
    }
    void end(const Ref<Object>& object) {
        // Every one of these methods that exists is called, so an object with several of them is
        // ended more than once.
        for (const char* way : {"close", "dispose", "deleteMe", "DeleteMe"})
            if (const Value method = Value(object)[way]; method.function())
                theClock().guard([&] { method(object); });
    }
    void clear() {
        // Goes first, as a callback during the closing of the views could otherwise still end the
        // object.
        victim = nullptr;
        theClock().guard(BaseView::closeViewAndTips);
        stage->removeAllChildren();
        // The children are copied before the loop, since removing a node changes the list that is
        // being walked. The button that opens the tools is spared, because it has to serve for the
        // whole test.
        for (int tag = ViewMgrTag::Scene_LAYER_TAG; tag <= ViewMgrTag::LOADING_TAG; ++tag)
            for (const Ref<Node>& node :
                 std::vector(ViewManager::getInstance().getLayerByTag(tag).children()))
                if (node != gm().open_button) node->removeFromParent();
    }

    /// The kinds of arguments, in the order in which they are tried.
    enum Kind { NUMBER, TEXT, RECORDS, NUMBERS, FUNCTION, PANEL, PICTURE, NOTHING, KINDS };

    Value argument(int kind, const Mood& mood) {
        const Value number = mood.number;
        // A new table at each call, as three of them are put together below and must not be the
        // same one.
        const auto record = [&] {
            const auto made = Table::record(
                {{"item_class", game.names.get("Item")}, {"need_dynamic", true}, {"label", mood.text}});
            for (const char* field :
                 {"x", "y", "width", "height", "item_width", "item_height", "col", "index", "pos", "timer"})
                made->set(field, number);
            return made;
        };
        // The stage keeps the node until the next clear, so it is part of the scene during the
        // call.
        const auto shown = [this](const Ref<Node>& node) { return stage->addChild(node), node; };
        switch (kind) {
        case NUMBER:
            return number;
        case TEXT:
            return mood.text;
        case NUMBERS:
            return Table::list({number, number});
        case FUNCTION:
            return game.names.get("call");
        case PANEL:
            return shown(quest::make<ScrollView>(Size{90, 90}));
        case PICTURE:
            return shown(quest::make<Sprite>(theSheets().frame("common_1028")));
        case NOTHING:
            return {};
        }
        // Passes for settings and for a list at once: it has the named fields itself and holds two
        // more such records at 1 and 2.
        const auto records = record();
        records->append(record());
        records->append(record());
        return records;
    }

    /// Begins with arguments of one kind, and tries the next kind for each that is refused, so that the call
    /// gets past the conversion.
    Value call(const Value& function, const Value& self, const Mood& mood, Kind first) {
        // The argument is made once and fills all 16 places, so for the kinds that are nodes a
        // single one goes onto the stage.
        std::vector<Value> arguments(16, argument(first, mood));
        std::vector<int> refusals(arguments.size());
        // A method takes its object as the first argument. If that is refused, it is exchanged
        // like the others.
        if (self) arguments[0] = self;
        // This comes to an end because each of the 16 places can be refused 7 times before the
        // eighth refusal gives up, so there are at most 16 * 7 + 1 = 113 tries.
        for (;;) {
            try {
                return function.call(Args(arguments.data(), arguments.size()));
            } catch (const std::exception& failure) {
                const auto place = blamed(failure.what());

                // Gives up on an error that blames no argument, on a place beyond those given, and
                // when a place has been refused with every kind.
                if (!place || *place >= arguments.size() || ++refusals[*place] == KINDS)
                    return heard(failure.what()), Value();
                // The kinds go round from the first one: starting with TEXT, the first refusal
                // leads to RECORDS and the seventh to NUMBER.
                arguments[*place] = argument((first + refusals[*place]) % KINDS, mood);
            }
        }
    }
    void call(const Value& function, const Value& self) {
        // The kind tried first decides which branch a function takes when it accepts several, so
        // each function is called from four different starts.
        for (const Kind first : {NUMBER, TEXT, RECORDS, FUNCTION}) call(function, self, GetParam(), first);
        // Lets timers and delayed calls that were started by the function run as well.
        theClock().step(0.3);
    }

    void heard(std::string_view failure) {
        // Keeps only the message about an object that has ended, which is the one that a test
        // looks for; other errors are dropped here.
        if (failure.ends_with(" is gone")) followed_gone = failure;
    }

    // Set up before the body of the constructor, which adds it to the scene. The namespace is
    // needed because make of this class hides the general one.
    const Ref<Node> stage = quest::make<Node>();
    Ref<Object> victim;
    // Empty as long as no such error was heard since it was last cleared.
    std::string followed_gone;
};

TEST_P(MisuseTest, EveryMethodOfFreshAndOfEndedObjects) {
    for (const auto& [subject, maker] : makers()) {
        SCOPED_TRACE(subject);
        // The names are taken from one object, but each method gets a fresh one below, so that a
        // method does not meet what the one before has done.
        for (const auto& [name, method] : functionsOf(make(maker))) {

            clear();
            const Ref<Object> object = make(maker);
            call(method, object);
            // The reference held here keeps the object in memory, so the second round meets one
            // that has ended but still exists.
            end(object);
            theClock().step();
            // Errors of the first round and of the ending do not count; only the late call is
            // judged.
            followed_gone.clear();
            call(method, object);
            EXPECT_EQ(followed_gone, "") << name << ": a late call has to do nothing";
        }
    }
}

TEST_P(MisuseTest, EveryFunctionAndEverySingleton) {
    Functions globals;
    // Copied first, because the calls below may add or change global names during the walk.
    eachEntry(&game.names, [&](const Value& name, const Value& value) { globals[toText(name)] = value; });
    for (const auto& [name, value] : globals) {
        // The stage belongs to this test and is needed for all the other names.
        if (name == "Config" || name == "stage") continue;
        // An object that is no class is taken for a singleton and passed as self; functions of a
        // class or a plain table are called without one.
        const Ref<Object> singleton = value.object<Class>() ? nullptr : value.object();
        const Functions functions = value.function() ? Functions{{name, value}} : functionsOf(value);
        const auto callEach = [&] {
            for (const auto& [member, function] : functions) {
                call(function, singleton);
                clear();
            }
        };
        if (value.object<Class>()) call(value["New"], {});
        callEach();
        if (!singleton) continue;
        end(singleton);
        // The second round goes to the singleton after its end.
        callEach();
    }
}

TEST_P(MisuseTest, EveryMethodOfObjectsWhoseFieldsWereOverwritten) {
    for (const auto& [subject, maker] : makers()) {
        const Ref<Object> object = make(maker);
        // Taken before the fields are overwritten, as some of them may hold the functions
        // themselves.
        const Functions methods = functionsOf(object);
        const auto overwrite = [&](const Value& field, const Property&) {
            // Stops at the first kind that the field accepts. A mood without a number tries only
            // the empty value, so its fields are emptied where they allow it.
            for (int kind = GetParam().number ? NUMBER : NOTHING; kind < KINDS; ++kind) {
                try {
                    return object->set(field, argument(kind, GetParam()));
                } catch (const Error&) { // it takes another kind, or none
                }
            }
        };
        object->type()->eachProperty(overwrite);
        for (const auto& [name, method] : methods) call(method, object);
        end(object);
        clear();
    }
}

// Only the button's direct children count, beside the button and the tools' window.
bool isOfTheTools(const Node& node) {
    const GmCmd& gm = GmCmd::getInstance();
    return &node == gm.root_wnd.get() || &node == gm.open_button.get() ||
           node.parent() == gm.open_button.get();
}

void collect(const Node& node, std::vector<Ref<Node>>& below) {
    for (const Ref<Node>& child : node.children()) {
        // Holding references keeps the nodes alive after their tree is gone.
        below.push_back(child);
        collect(*child, below);
    }
}

TEST_P(MisuseTest, TapsOnNodesThatOutliveTheirOwner) {
    for (const auto& [subject, maker] : makers()) {
        // Declared outside the block below, so the nodes last longer than the object that made
        // them.
        std::vector<Ref<Node>> nodes;
        {
            const Ref<Object> object = make(maker);
            // Gives the object a frame to build its nodes before they are gathered.
            theClock().step();
            collect(*theScreen().scene(), nodes);
            // Leaves out what takes no touches, the object itself, since it is not to outlive its
            // end, and the nodes of the tools.
            std::erase_if(nodes, [&](const Ref<Node>& node) {
                return !node->takesTouches() || node == object || isOfTheTools(*node);
            });
            // Taken out before the owner ends, so that the ending does not take them along with
            // its tree.
            for (const Ref<Node>& node : nodes) node->removeFromParent(false);
            end(object);
        }
        // Also drops the victim, which is the last reference that the fixture has to the owner.
        clear();
        theClock().step();
        for (const Ref<Node>& node : nodes) {
            stage->addChild(node);
            // A node may have been hidden by its owner's end, and would then not get the tap.
            node->setVisible(true);
            tap(*node);
            // A drag that begins on the node and ends outside it, as sliders, lists and buttons
            // treat that differently from a tap.
            theTouches().begin(node->toWorld({1, 1}));
            theTouches().move(node->toWorld({-80, 80}));
            theTouches().end(node->toWorld({-80, 80}));
            theClock().step(0.3);
            clear();
        }
    }
}

// Seven moods for four tests make 28 runs.
INSTANTIATE_TEST_SUITE_P(With, MisuseTest, testing::ValuesIn(MOODS));

}
}
