/*
 * Shows up to three counts on an icon, one at the top and one or two at the bottom. A badge and
 * its label are made when their count is first above zero and are then kept on the icon by name.
 * Later calls find them there and move, rewrite or hide them instead of adding more.
 */
#include "window/widgets/camp_counts.h"

#include "runtime/helpers/factories.h"
#include "services/path_tool.h"

namespace quest {

namespace {

/// The icon keeps the parts of each counter under these names.
struct Counter {
    std::string_view badge, label;
    std::string_view frame;
};
constexpr Counter TOP = {"top_sp", "top_num_txt", "common_90088"};
constexpr Counter BOTTOM = {"bottom_sp", "bottom_num_txt", "common_90089"};
// Shares the picture of BOTTOM but needs names of its own, or both would use one badge and label.
constexpr Counter SECOND_BOTTOM = {"bottom_sp2", "bottom_num_txt2", "common_90089"};

struct Place {
    Point badge, label;
    double rotation = 0;
};

void create(Node& icon, const Counter& counter) {
    icon.set(counter.badge,
             createSprite({.image = PathTool::getResFrame("common", counter.frame), .parent = &icon}));
    icon.set(counter.label,
             createLabel({.text_colour = Colour{255, 249, 242}, .parent = &icon, .anchor = {0.5, 0.5}}));
}

void showCounter(Node& icon, const Counter& counter, double count, const Place& place) {
    if (count > 0 && !icon.get(counter.badge).object<Sprite>()) create(icon, counter);
    Sprite* badge = icon.get(counter.badge).object<Sprite>();
    Label* label = icon.get(counter.label).object<Label>();
    // A count of zero that was never higher has no parts, so there is nothing to hide.
    if (!badge || !label) return;
    badge->setVisible(count > 0);
    badge->setPosition(place.badge);
    badge->setRotation(place.rotation);
    label->setVisible(count > 0);
    label->setPosition(place.label);
    label->setText(toText(count));
}

}

void addCountForCampIcon(Node* icon, const CampCounts& counts) {
    if (!icon) return;
    const double middle = icon->contentSize().width / 2, top = icon->contentSize().height - 15;
    // On an icon 80 wide, a lone lower badge stands at (40, 15) and its label at (39, 15). The
    // places for a pair are fixed and do not follow the icon's size.
    const Place alone = {{middle, 15}, {middle - 1, 15}}, left = {{22, 22}, {20, 21}, 45};
    showCounter(*icon, TOP, counts.top, {{middle, top}, {middle - 1, top}});
    // Chosen anew at each call, so the first lower badge goes back to the middle, unturned, once
    // the second count drops to zero.
    showCounter(*icon, BOTTOM, counts.bottom, counts.second_bottom > 0 ? left : alone);
    showCounter(*icon, SECOND_BOTTOM, counts.second_bottom, {{64, 22}, {63, 21}, -45});
}

void publishCampCounts(Names& names) {
    names.function("addCountForCampIcon", [](Node* icon, const Value& counts) {
        // The list holds the counts for top, bottom and second bottom, in that order from place 1.
        addCountForCampIcon(icon, {counts[1].number(), counts[2].number(), counts[3].number()});
    });
}

}
