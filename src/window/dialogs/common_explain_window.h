#pragma once

#include "platform/nodes/scroll_view.h"
#include "window/view/base_view.h"

namespace quest {

/// A page of an explain table.
struct ExplainEntry {
    Value id;
    /// A blank or an empty text stands for no title.
    std::optional<std::string> title;
    std::string desc;
    template<class Visit>
    void members(Visit&& visit) {
        visit("id", id), visit("title", title), visit("desc", desc);
    }
};

/// Shows the rules of a feature, as its explain table has them. The feature's controller owns the window, and
/// closes it when it is asked to:
///
///     explain_window = make<CommonExplainWindow>([this](bool open) { openCommonExplainView(open); });
///     explain_window->open(config("PartnerGemstoneData")->get("data_explain"));
class CommonExplainWindow : public BaseView {
public:
    using OpenCommonExplainView = std::function<void(bool open)>;
    /// For a summon, some of its pools link to a preview.
    explicit CommonExplainWindow(OpenCommonExplainView openCommonExplainView,
                                 std::optional<std::string> title = std::nullopt, bool is_summon = false);

    const bool is_summon;
    Handle<ScrollView> scroll_view;
    /// The blocks that stand already, and how high they are together.
    std::vector<Handle<Node>> cache_list;
    double max_height = 0;

private:
    void findNodes();
    void bindButtons();
    void addBlocks(const std::vector<ExplainEntry>& entries);
    void addBlock(const ExplainEntry& entry);
    Ref<Node> createBlock(const ExplainEntry& entry) const;
    void addPreviewLink(Node& title_bar, const ExplainEntry& entry) const;
    void placeBlocks();

    OpenCommonExplainView openCommonExplainView_;
    Size view_size_;
};

void publishCommonExplainWindow(Names& names);

}
