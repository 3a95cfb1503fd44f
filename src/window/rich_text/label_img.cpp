/*
 * Turns an image element into one node, either an animated face or a still picture, and appends it
 * to the element. The form of the name in `src` decides between the two. Numbers from the markup
 * are bounded before they reach a node. If there is no usable source or picture, the element is
 * left without a node.
 */
#include "runtime/helpers/spines.h"
#include "services/features.h"
#include "window/rich_text/label_handlers.h"

#include <algorithm>
#include <cmath>

namespace quest {

namespace {

// A text may come from another player and say anything.
constexpr double LARGEST_FACE = 1000;
// A negative scale is allowed down to -10.
constexpr double LARGEST_SCALE = 10;

// The letters count anywhere and in upper case only: `E12` is a face, while `e12` and `HERO.png`
// are pictures.
bool isAnimatedFace(std::string_view source) {
    return source.find_first_of("RHE") != source.npos && !source.ends_with(".png");
}

Ref<Node> createFace(std::string_view name, const Table& attributes) {
    Size size = ChatController::getInstance().getFaceSpineSize(name);
    // The face's own size stands in for a missing attribute, and the result is held between 0 and
    // 1000.
    size.width = std::clamp(attributes["width"].number(size.width), 0.0, LARGEST_FACE);
    size.height = std::clamp(attributes["height"].number(size.height), 0.0, LARGEST_FACE);
    const auto box = make<Node>();
    box->setContentSize(size);
    box->setCascadeOpacity(true);
    box->setCascadeColour(true);
    // The box carries the size for the layout and the animation is centred in it: in a box of 80
    // by 60 it sits at (40, 30).
    const auto face = createSpineByName({.name = std::string(name), .parent = box.get()});
    face->setAnchor({0.5, 0.5});
    face->setPosition({size.width / 2, size.height / 2});
    face->setAnimation(0, PlayerAction::action, true);
    return box;
}

Ref<Node> createPicture(const std::string& source, const Table& attributes) {
    const auto picture = RichLabel::getSprite(source);
    if (!picture) return nullptr;
    picture->setScale(std::clamp(attributes["scale"].number(1), -LARGEST_SCALE, LARGEST_SCALE));
    // Keeps the sign: 730 becomes 10 and -450 becomes -90.
    picture->setRotation(std::fmod(attributes["rotate"].number(0), 360));
    picture->setVisible(attributes["visible"].boolean(true));
    picture->set("content2", "圖片" + source);
    return picture;
}

}

void label_img(RichLabel&, LabelElement& element, const RichLabelStyle&) {
    const Value& source = element.attribute("src");
    // A source written in digits alone may arrive as a number.
    if (!source.isText() && !source.isNumber()) return;
    const std::string name = toText(source);
    const Ref<Node> node = isAnimatedFace(name) ? createFace(name, *element.attributes)
                                                : createPicture(name, *element.attributes);
    if (node) element.nodes.push_back(node);
}

}
