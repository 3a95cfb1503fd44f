/*
 * Fits the game's design size to the frame of the screen and measures what is visible as a result.
 * setUp makes sure that there is a frame, and setAutoScale normalises the wanted resolution,
 * applies it to the screen and then measures, in that order. The scales and edges that layouts ask
 * for compare those measurements with the design size in the build's settings. The notch and the
 * safe area are looked up on first use and then remembered.
 */
#include "runtime/device/display.h"
#include "runtime/diagnostics/frame_rate.h"

#include "core/build_globals.h"
#include "core/log.h"
#include "platform/graphics/sheets.h"
#include "platform/scene/screen.h"
#include "runtime/device/device.h"
#include "services/native_layer.h"
#include "value/literal.h"

#include <algorithm>

namespace quest {

namespace {

// Phones with a notch, by the names that they give themselves, stray blanks included.
constexpr std::array<std::string_view, 8> PHONES_WITH_NOTCH = {
    "HONOR_HWTNY(TNY-AL00)",     " HONOR_HWPCT(PCT-AL10)",       " HUAWEI_HWVCE(VCE-AL00)",
    " HONOR_HWOXF(OXF-AN00)",    "HONOR_HWOXF(OXF-AN10)",        "xiaomi_sakura(Redmi 6 Pro)",
    "Xiaomi_tucana(MI CC9 Pro)", "samsung_a8sqltechn(SM-G8870)",
};
// Unlike the full names above, these are looked for anywhere within the phone's name.
constexpr std::array<std::string_view, 12> CODES_WITH_NOTCH = {
    "dipper", "sirius",   "equuleus", "ursa",     "platina",  "cepheus",
    "grus",   "WLZ-AL10", "WLZ-AN00", "OXF-AN00", "JNY-AL10", "begonia",
};
// Compared with the whole name, blanks included. getTop keeps 65 units free for these and 50 for
// other phones with a notch.
constexpr std::array<std::string_view, 3> PHONES_WITH_DEEP_NOTCH = {
    "HUAWEI_HWVCE(VCE-AL00)", "HONOR_HWPCT(PCT-AL10)", " HONOR_HWOXF(OXF-AN00)"};

struct Resolution {
    Size size;
    std::string autoscale;
};

double asNumber(const Value& value) {
    // Build settings and scripts may give a number as a text, such as "720", which is read as a
    // literal.
    return value.isText() ? tryReadLiteral(value.text()).number() : value.number();
}

std::string upperCase(std::string_view text) {
    std::string upper(text);
    // The letter is taken as unsigned because toupper is undefined for negative values, which a
    // plain char can have.
    std::ranges::transform(upper, upper.begin(), [](unsigned char letter) { return std::toupper(letter); });
    return upper;
}

Resolution design() {
    // Read anew at each call, so the scales and edges follow changes to the build's record.
    // Without a record they can't be worked out at all.
    const Ref<Table>& record = build().CC_DESIGN_RESOLUTION;
    if (!record) error("the build has no CC_DESIGN_RESOLUTION");
    return {{asNumber(record->get("width")), asNumber(record->get("height"))},
            upperCase(record->get("autoscale").text())};
}

Resolution normalise(Table& record) {
    const Resolution resolution = {{asNumber(record["width"]), asNumber(record["height"])},
                                   upperCase(record["autoscale"].text())};
    // The sizes are divisors later on, so an empty one is refused here.
    if (resolution.size.isEmpty())
        error("display - invalid design resolution size " + toText(resolution.size.width) + ", " +
              toText(resolution.size.height));
    // Written back so that later readers of the same table find numbers and an upper-case policy.
    record.set("width", resolution.size.width);
    record.set("height", resolution.size.height);
    record.set("autoscale", resolution.autoscale);
    return resolution;
}

void apply(const Resolution& resolution, Size frame) {
    const auto [size, autoscale] = resolution;
    Screen& screen = theScreen();
    // The frame itself becomes the design size, so one unit is one pixel.
    if (autoscale == "FILL_ALL")
        screen.setDesignSize(frame, ScalePolicy::FILL_ALL);
    else if (autoscale == "FIXED_WIDTH")
        screen.setDesignSize({size.width, frame.height * size.width / frame.width}, ScalePolicy::NO_BORDER);
    else if (autoscale == "FIXED_HEIGHT")
        screen.setDesignSize({frame.width * size.height / frame.height, size.height}, ScalePolicy::NO_BORDER);
    else if (autoscale == "EXACT_FIT")
        screen.setDesignSize(size, ScalePolicy::EXACT_FIT);
    else if (autoscale == "NO_BORDER")
        screen.setDesignSize(size, ScalePolicy::NO_BORDER);
    else if (autoscale == "SHOW_ALL")
        screen.setDesignSize(size, ScalePolicy::SHOW_ALL);
    else
        game_print("display - invalid r.autoscale \"" + autoscale + "\"");
}

/// Everything that is measured, by its name.
template<class Visit>
void eachMetric(const Visit& visit) {
    // publishDisplay makes a field of each entry, so a new metric has to be added here as well to
    // be known to scripts.
    visit("sizeInPixels", &Display::sizeInPixels);
    visit("contentScaleFactor", &Display::contentScaleFactor);
    visit("size", &Display::size);
    visit("width", &Display::width);
    visit("height", &Display::height);
    visit("cx", &Display::cx);
    visit("cy", &Display::cy);
    visit("c_left", &Display::c_left);
    visit("c_right", &Display::c_right);
    visit("c_top", &Display::c_top);
    visit("c_bottom", &Display::c_bottom);
    visit("left", &Display::left);
    visit("right", &Display::right);
    visit("top", &Display::top);
    visit("bottom", &Display::bottom);
    visit("center", &Display::center);
    visit("left_top", &Display::left_top);
    visit("left_bottom", &Display::left_bottom);
    visit("left_center", &Display::left_center);
    visit("right_top", &Display::right_top);
    visit("right_bottom", &Display::right_bottom);
    visit("right_center", &Display::right_center);
    visit("top_center", &Display::top_center);
    visit("top_bottom", &Display::top_bottom);
}

std::string sizeText(Size size) {
    return toText(size.width) + " x " + toText(size.height);
}

bool isPhoneOrMac() {
    return build().PLATFORM == BuildGlobals::IPHONE || build().PLATFORM == BuildGlobals::MAC;
}

}

void Display::setUp() {
    Screen& screen = theScreen();
    const Ref<Table>& resolution = build().CC_DESIGN_RESOLUTION;
    // Without a frame, one is made in the design size, with 720 and 1280 standing in for a width
    // or height that isn't given.
    if (!screen.hasFrame()) {
        const Value& given_width = resolution ? resolution->get("width") : Value();
        const Value& given_height = resolution ? resolution->get("height") : Value();
        screen.setFrameSize(
            {given_width ? asNumber(given_width) : 720, given_height ? asNumber(given_height) : 1280});
    }
    showFrameRate(build().CC_SHOW_FPS);
    // Must come before setAutoScale, which applies and measures with this size.
    frame_size_ = screen.frameSize();
    setAutoScale(resolution);
}

void Display::setAutoScale(const Value& resolution) {
    const Ref<Table> record = resolution.table();
    // Anything but a table changes nothing, and the metrics keep their values.
    if (!record) return;
    Resolution wanted = normalise(*record);
    // The record may bring a function that sees the frame size and answers with changes, for
    // instance another policy for a long screen. They are written into the record itself; when
    // that is the build's own, as in setUp, design() sees them too.
    if (const Value callback = record->get("callback"); callback.function()) {
        const Value changes = callback(toValue(frame_size_));
        if (changes.table())
            for (const auto& [name, value] : *changes.table()) record->set(name, value);
        // Once more, since the changes may again hold texts, lower case or an empty size.
        wanted = normalise(*record);
    }
    apply(wanted, frame_size_);
    // Only after apply, because the visible area depends on the design size just set.
    measure();
    // All other metrics follow from these.
    Debug::info("Display: designed for " + sizeText(wanted.size) + ", " + wanted.autoscale + "; shows " +
                sizeText(size) + " on " + sizeText(sizeInPixels) + " pixels, content scale " +
                toText(contentScaleFactor));
}

void Display::measure() {
    const Rect visible = theScreen().visibleArea();
    sizeInPixels = frame_size_;
    size = {visible.width, visible.height};
    // The origin is the lower left corner, so right and top equal width and height. The metrics
    // with c_ are measured from the centre instead: for 720 x 1600, c_left is -360 and c_top is
    // 800.
    width = right = size.width;
    height = top = size.height;
    cx = c_right = width / 2;
    cy = c_top = height / 2;
    c_left = -cx;
    c_bottom = -cy;
    center = {cx, cy};
    left_top = {0, height};
    left_bottom = {0, 0};
    left_center = {0, cy};
    right_top = {width, height};
    right_bottom = {width, 0};
    right_center = {width, cy};
    top_center = {cx, height};
    top_bottom = {cx, 0};
}

Point Display::axisScales() const {
    // From here on, size is that of the design and hides the member, while width and height are
    // still the visible ones.
    const auto [size, autoscale] = design();
    if (autoscale == "FIXED_HEIGHT") return {1, 1};
    // A design of 720 x 1280 that shows 720 x 1600 gives 1 and 1.25. getMaxScale then answers
    // 1.25, getMinScale and getScale 1.
    return {width / size.width, height / size.height};
}

double Display::getMaxScale() const {
    const Point scales = axisScales();
    return std::max(scales.x, scales.y);
}

double Display::getMinScale() const {
    const Point scales = axisScales();
    return std::min(scales.x, scales.y);
}

double Display::getScale() const {
    return axisScales().x;
}

double Display::specialScale() const {
    // With any other policy nothing is scaled.
    return design().autoscale == "FIXED_WIDTH" ? getMinScale() : 1;
}

double Display::getBottom(const Node* layout) const {
    const auto [size, autoscale] = design();
    if (autoscale == "FIXED_HEIGHT") return 0;
    const double inset = isPhoneOrMac() ? getSafeAreaRect().y * 0.5 : 0;
    // The edge is given in the coordinates of a layout centred on the screen, or of the design if
    // there is none. With a layout 1280 high and 1600 visible, the bottom lies at -160. On an
    // iPhone or Mac, half of the safe area's lower margin is added.
    return ((layout ? layout->contentSize() : size).height - height) * 0.5 + inset;
}

double Display::getTop(const Node* layout) const {
    const auto [size, autoscale] = design();
    if (autoscale == "FIXED_HEIGHT") return size.height;
    // How far the screen reaches beyond the layout at one end: (1600 - 1280) / 2 = 160. Subtracted
    // from the visible height, it gives 1440 as the top edge in the layout's coordinates.
    const double beyond = (height - (layout ? layout->contentSize() : size).height) * 0.5;
    if (isPhoneOrMac()) return getSafeAreaRect().y * 1.4 + getSafeAreaRect().height - beyond;
    // The notch is asked about only on Android, since the other platforms are settled before. With
    // one, the top of 1440 sinks to 1390, or to 1375 if it is deep.
    if (build().PLATFORM != BuildGlobals::ANDROID || !hasNotchInScreen()) return height - beyond;
    const bool is_deep = std::ranges::count(PHONES_WITH_DEEP_NOTCH, device::getDeviceName());
    return height - beyond - (is_deep ? 65 : 50);
}

double Display::getLeft(const Node* layout) const {
    const auto [size, autoscale] = design();
    if (autoscale == "FIXED_HEIGHT") return 0;
    // Negative when the screen is wider than the layout: 640 against 720 gives -40, and getRight
    // gives 680, which together span the 720 that are visible.
    return ((layout ? layout->contentSize() : size).width - theScreen().visibleArea().width) * 0.5;
}

double Display::getRight(const Node* layout) const {
    const auto [size, autoscale] = design();
    if (autoscale == "FIXED_HEIGHT") return size.width;
    return ((layout ? layout->contentSize() : size).width + theScreen().visibleArea().width) * 0.5;
}

Size Display::getScreenWH(const Node* layout) const {
    if (!layout) return size;
    // The height leaves out what getTop and getBottom keep free, so it can be less than the
    // visible height.
    return {getRight(layout) - getLeft(layout), getTop(layout) - getBottom(layout)};
}

Rect Display::getSafeAreaRect() const {
    // Asked once and kept, so a later change of the screen isn't noticed while safe_size is set.
    if (!safe_size) safe_size = theScreen().safeArea();
    return *safe_size;
}

bool Display::hasNotchInScreen() const {
    // The native layer's "yes" is enough; the lists are consulted only without it. The answer is
    // kept, as this is asked for each top edge on Android.
    if (!NOTICE_IN_SCREEN) NOTICE_IN_SCREEN = device::hasNotchInScreen() == "yes" || knownToHaveNotch();
    return *NOTICE_IN_SCREEN;
}

bool Display::knownToHaveNotch() const {
    const std::string name = device::getDeviceName();
    double ratio = 2.01; // a screen no longer than this is one without a notch
    const bool is_known =
        std::ranges::count(PHONES_WITH_NOTCH, name) || (!name.empty() && name == build().PHONE_WITH_NOTCH);
    // Phones known by their full name skip this search and keep the ratio of 2.01.
    if (!is_known) {
        const auto code = std::ranges::find_if(
            CODES_WITH_NOTCH, [&](std::string_view code) { return name.find(code) != name.npos; });
        if (code == CODES_WITH_NOTCH.end()) return false;
        if (*code == "cepheus") ratio = 2.1;
    }
    // Even a known phone must show a long enough area: 1600 / 720 is about 2.22 and passes, 1280 /
    // 720 is about 1.78 and doesn't.
    return height / width > ratio;
}

void Display::removeUnusedTextures() {
    removeUnusedSpine();
    theTextures().removeUnused();
}

void Display::removeUnusedSpine() {
    SkeletonCache::getInstance().disposeAllCache();
}

bool Display::isPrefixExist(std::string_view prefix) {
    return SkeletonCache::getInstance().isPrefixExist(prefix);
}

bool Display::isSpriteFramesWithFileLoaded(std::string_view list_path) {
    return theSheets().isLoaded(list_path);
}

void publishDisplay(Names& names) {
    auto type = names.singleton<Display>("display");
    eachMetric([&](std::string_view name, auto metric) { type.field(name, metric); });
    type.field("safe_size", &Display::safe_size);
    type.value("DEFAULT_FPS", Display::DEFAULT_FPS);

    // The operations of the module are plain functions.
    const auto edge = [&](std::string_view name, auto operation) {
        // Scripts call these without the display in front, so each wrapper fetches it itself. The
        // layout stays optional, as the methods accept null.
        type.method(name, [operation](const Node* layout) { return (display().*operation)(layout); });
    };
    edge("getBottom", &Display::getBottom);
    edge("getTop", &Display::getTop);
    edge("getLeft", &Display::getLeft);
    edge("getRight", &Display::getRight);
    edge("getScreenWH", &Display::getScreenWH);
    type.method("setAutoScale", [](const Value& resolution) { display().setAutoScale(resolution); })
        .method("getMaxScale", [] { return display().getMaxScale(); })
        .method("getMinScale", [] { return display().getMinScale(); })
        .method("getScale", [] { return display().getScale(); })
        .method("specialScale", [] { return display().specialScale(); })
        .method("getSafeAreaRect", [] { return display().getSafeAreaRect(); })
        .method("removeUnusedTextures", Display::removeUnusedTextures)
        .method("removeUnusedSpine", Display::removeUnusedSpine)
        .method("isPrefixExist", Display::isPrefixExist)
        .method("isSpriteFramesWithFileLoaded", Display::isSpriteFramesWithFileLoaded);
    names.function("hasNotchInScreen", [] { return display().hasNotchInScreen(); });
    names.variable("NOTICE_IN_SCREEN", Game::current().the<Display>().NOTICE_IN_SCREEN);
}

}
