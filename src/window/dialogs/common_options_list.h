#pragma once

#include "platform/nodes/sprite.h"
#include "window/widgets/custom_button.h"

namespace quest {

/// The player whom the actions of a menu apply to.
struct OptionsTarget {
    double rid = 0;
    std::string srv_id;
    std::string name;
    template<class Visit>
    void members(Visit&& visit) {
        visit("rid", rid), visit("srv_id", srv_id), visit("name", name);
    }
};

class CommonOptionsListBtn;

/// What a menu can offer.
struct PlayerOption {
    int id;
    /// By which the button has the action too.
    std::string_view func;
    std::string_view name;
    void (CommonOptionsListBtn::*run)();

    static const std::vector<PlayerOption>& all();
    static const PlayerOption* find(int id);
};

struct OptionsButtonOptions {
    Node* parent = nullptr;
    /// The action, see `PlayerOption`.
    std::string func_name;
    std::string label;
    std::optional<OptionsTarget> target;
    double width = 161, height = 59;
    /// Runs after the action.
    std::function<void()> callback;
    template<class Visit>
    void members(Visit&& visit) {
        visit("parent", parent), visit("func_name", func_name), visit("label", label),
            visit("target", target);
        visit("width", width), visit("height", height), visit("callback", callback);
    }
};

/// One button of a CommonOptionsList. Actions that need a target do nothing without one.
class CommonOptionsListBtn : public Node {
public:
    explicit CommonOptionsListBtn(const OptionsButtonOptions& options = {});
    void DeleteMe();
    Size getSize() const { return contentSize(); }
    /// Lets a tap run the action.
    void registerEvent();

    void check_role() {}
    // The team.
    void summon_member();
    void expel_member();
    void promote_leader();
    void replace_leader();
    void afk_team();
    void return_team();
    void dissolve_team();
    void exit_team();
    void order_member();
    // The guild. Most ask first.
    void set_leader();
    void set_assistant();
    void set_member();
    void kick_guild();
    void impeach_leader() {}
    void exit_guild();
    // Friends.
    void add_friend();
    void talk_with();

    std::string func_name;
    std::optional<OptionsTarget> target;
    std::function<void()> call_back;
    Handle<CustomButton> button;

private:
    void tapped();
    void appoint(int position, std::string_view question);
};

/// A menu of what a player can do with another one. It hides itself once an action is chosen:
///
///     const auto menu = make<CommonOptionsList>(panel, Point{0, 1}, place);
///     menu->setDataList({1, 15, 18}, OptionsTarget{member.rid, member.srv_id, member.name});
class CommonOptionsList : public Node {
public:
    explicit CommonOptionsList(Node* parent = nullptr, std::optional<Point> anchor = std::nullopt,
                               std::optional<Point> position = std::nullopt);
    void DeleteMe();

    /// A button for each id that there is an action for, see `PlayerOption`. Does nothing without ids or a
    /// target.
    void setDataList(const std::vector<int>& ids, const std::optional<OptionsTarget>& target);

    Handle<Sprite> container;
    std::vector<Handle<CommonOptionsListBtn>> btn_list;
};

void publishCommonOptionsList(Names& names);

}
