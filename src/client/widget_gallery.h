#pragma once

#include "window/view/base_view.h"

namespace quest {

/// Shows every widget at work on real design data: the place to see what there is, and how it is called.
class WidgetGallery : public BaseView {
public:
    WidgetGallery();

private:
    using Page = void (WidgetGallery::*)();
    void addPage(std::string_view title, Page page);
    void showPage(Page page);

    void showButtons();
    void showLists();
    void showTabs();
    void showNumbers();
    void showPlayers();
    void showItems();

    /// Below the sections before; answers the height of its middle.
    double addSection(std::string_view caption, double height);

    std::vector<Page> pages_;
    Ref<Node> page_;
    double y_ = 0; // everything above is taken
    /// Those of the camp that was chosen.
    std::vector<Value> heroes_;
};

}
