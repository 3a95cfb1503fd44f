/*
 * Turns a typed line into an animated model in the middle of the screen. `previewAnimation` splits
 * the line into a model's name and an action, asks `actionGroup` which set holds that action, and
 * touches the scene only once the skeleton file is known to exist. The model and the slider that
 * scales it hang in one holder node.
 */
#include "gm/previews/animation_preview.h"

#include "core/build_globals.h"
#include "gm/inspectors/debug_value.h"
#include "runtime/helpers/spines.h"
#include "runtime/view_manager.h"
#include "services/path_tool.h"
#include "value/literal.h"

namespace quest {

namespace {

/// Which set of a model's animations holds the action.
std::optional<std::string_view> actionGroup(std::string_view kind, std::string_view action) {
    // For a `role` the action itself names the group, except that an empty one and `stand2` both
    // fall back to the default stand.
    if (kind == "role") return action.empty() || action == "stand2" ? PlayerAction::DefaultStand : action;
    const bool basic = action == PlayerAction::DefaultStand || action == "hurt" || action == "die";
    if (kind == "hero" && !basic) return "other";
    return std::nullopt;
}

}

bool previewAnimation(std::string_view line) {
    constexpr size_t NAME = 6; // a letter and five digits
    const Value kind = Game::current().names.get("SpineTypeByFristLetter")[line.substr(0, 1)];
    if (kind.isNothing() || !tryReadLiteral(line.substr(1, NAME - 1)).isNumber()) return false;
    const std::string name(line.substr(0, NAME));
    // In `H99999 hurt` the name takes positions 0 to 5, position 6 is the separator, and the
    // action starts at 7.
    std::string action(line.size() > NAME ? line.substr(NAME + 1) : "");
    if (action.size() < 3) action.clear();
    const auto group = actionGroup(kind.text(), action);
    if (!PathTool::isFileExist(PathTool::getSpineByName(name, group).skeleton)) return false;

    const bool effect = name[0] == 'E';
    const auto holder = make<Node>();
    holder->setContentSize({100, 100});
    holder->setAnchor({0.5, 0.5});
    holder->setPosition({build().SCREEN_WIDTH / 2, build().SCREEN_HEIGHT / 2});
    SpineOptions options{.name = name, .parent = holder.get()};
    if (group) options.action = *group;
    const auto animation = createSpineByName(options);
    animation->setPosition({50, 50});
    // An effect plays `PlayerAction::action`, whatever action was typed.
    animation->setAnimation(0,
                            effect           ? PlayerAction::action
                            : action.empty() ? PlayerAction::DefaultStand
                                             : std::string_view(action),
                            true);
    const auto resize = [animation = Handle<Node>(animation)](const std::vector<double>& values) {
        animation->setScale(values[0]);
    };
    DebugValue::addSlider(*holder, {50, effect ? -200.0 : -50.0}, resize, 1, {0.5, 2.5, 1});
    ViewManager::getInstance().getMainScene()->addChild(holder, 999);
    return true;
}

}
