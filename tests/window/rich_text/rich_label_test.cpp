#include "window/rich_text/rich_label.h"

#include "core/build_globals.h"
#include "core/translation.h"
#include "platform/nodes/label.h"
#include "platform/scene/scene.h"
#include "platform/scene/screen.h"
#include "platform/scene/touch.h"
#include "runtime/fixture.h"

#include <algorithm>
#include <random>

using namespace quest;

namespace {

/// Characters are 10 wide and lines 12 high.
struct RichLabelTest : RuntimeTest {
    RichLabelTest() {
        scene->addChild(label);
        theScreen().run(scene);
    }

    std::vector<Node*> nodes() const {
        std::vector<Node*> nodes;
        // Groups count from 1, and the first index without a group ends the loop.
        for (size_t index = 1; const auto group = label->getElementsWithGroup(index); ++index)
            for (const Ref<Node>& node : *group) nodes.push_back(node.get());
        return nodes;
    }
    /// The text as it stands, with "/" between the lines.
    std::string lines(const std::string& text, double width = 0) {
        label->setMaxWidth(width);
        // The empty text in between forces a new layout: setMaxWidth alone keeps the old one, and
        // setting an equal text again would change nothing.
        label->setString("");
        label->setString(text);
        std::string lines;
        double x = -1;
        for (const Node* node : nodes()) {
            // A node that does not stand to the right of the one before has begun a new line.
            // Starting x at -1 keeps the first node, at 0, from counting as a break.
            if (node->position().x <= x) lines += '/';
            x = node->position().x;
            const auto* run = dynamic_cast<const Label*>(node);
            lines += run ? run->text() : "#";
        }
        return lines;
    }
    // Steps the clock first so that the frame shows the latest text. Only exact matches count, so
    // blended edge pixels are left out.
    size_t pixels(Colour colour) {
        theClock().step();
        const Bitmap& frame = theScreen().frame();
        size_t count = 0;
        for (int y = 0; y < frame.height(); ++y)
            for (int x = 0; x < frame.width(); ++x) count += frame.pixel(x, y) == colour;
        return count;
    }

    Ref<Scene> scene = make<Scene>();
    Ref<RichLabel> label = createRichLabel({.font_size = 10, .position = {100, 100}});
};

}

TEST_F(RichLabelTest, BreaksLinesBetweenPieces) {
    // Three characters of 10 fill the width of 30, so eight make three lines, 3 * 12 = 36 high.
    EXPECT_EQ(lines("甲乙丙丁戊己庚辛", 30), "甲乙丙/丁戊己/庚辛");
    EXPECT_EQ(label->getSize(), (Size{30, 36}));
    EXPECT_EQ(lines("甲乙丙丁\n戊", 30), "甲乙丙/丁/戊");
    // The second run starts at 10, behind 甲, so two of its characters still fit on the first line.
    EXPECT_EQ(lines("甲<div>乙丙丁戊</div>己", 30), "甲乙丙/丁戊己");
    // Digits stay together as one piece. At 70 wide the number fits no line, so it gets one of its
    // own and sticks out.
    EXPECT_EQ(lines("甲乙<div>1234567</div>丙", 30), "甲乙/1234567/丙");
    EXPECT_EQ(lines("甲乙丙丁戊己庚辛"), "甲乙丙丁戊己庚辛");
    EXPECT_EQ(RichLabel::stringToChars("a12甲"), (std::vector<std::string_view>{"a", "12", "甲", ""}));
}

TEST_F(RichLabelTest, StacksLinesWithRoomBetweenThem) {
    label->setLineSpace(5);
    // With 5 between lines, two lines take 12 + 5 + 12 = 29. An empty line adds its spacing but no
    // height, 12 + 5 + 0 + 5 + 12 = 34, and a trailing break adds nothing.
    const std::pair<const char*, double> heights[] = {
        {"甲", 12},       {"甲\n", 12}, {"甲\n乙", 29},
        {"甲\n\n乙", 34}, {"\n甲", 17}, {"<div fontsize=20>甲</div>乙", 24},
    };
    for (const auto& [text, height] : heights) {
        label->setString(text);
        EXPECT_EQ(label->getSize().height, height) << text;
    }
    EXPECT_EQ(nodes()[1]->position(), (Point{20, 6})) << "in the middle of the line";
}

TEST_F(RichLabelTest, GivesEachRunItsOwnStyle) {
    // Six digits are read as hexadecimal pairs even without the #, so 249003 gives 0x24, 0x90,
    // 0x03 = 36, 144, 3. What cannot be read as a colour leaves the text white, and a nested div
    // takes nothing from the one around it.
    const std::pair<const char*, Colour> colours[] = {
        {"<div fontcolor=249003>甲</div>", {36, 144, 3}},
        {"<div fontcolor=#CFB593 outline=1>甲</div>", {207, 181, 147}},
        {"<div fontcolor=000102>甲</div>", {0, 1, 2}},
        {"<div fontcolor=#12345 color=#249003>甲</div>", {255, 255, 255}},
        {"<div fontcolor=zz9003>甲</div>", {255, 255, 255}},
        {"<div fontcolor=#249003 fontsize=x><div fontsize=30>甲</div></div>", {255, 255, 255}},
    };
    for (const auto& [text, colour] : colours) {
        label->setString(text);
        EXPECT_EQ(dynamic_cast<Label&>(*nodes()[0]).textColour(), colour) << text;
    }
    // The last text of the table has font size 30, which makes its single character three times
    // the usual 10 by 12.
    EXPECT_EQ(label->getSize(), (Size{30, 36}));

    label->setString("<div fontsize=30 outline=2,#6d4f31>立贈</div>");
    EXPECT_GT(pixels({109, 79, 49}), 200u);
    label->setString("<div fontsize=30 outline=2>立贈</div>");
    // An outline without a colour must not pick up the one used just before.
    EXPECT_EQ(pixels({109, 79, 49}), 0u);
}

TEST_F(RichLabelTest, PutsImagesInTheLine) {
    putFile("resource/item/3.png", Bitmap(40, 40).png());
    const std::string image = "<img src='resource/item/3.png' scale=0.5 />";
    EXPECT_EQ(lines("價" + image + "24000"), "價#24000");
    // The image of 40 at scale 0.5 is 20 high and sets the line height. The text beside it is
    // centred at (20 - 12) / 2 = 4, and the next run starts at 10 + 20 = 30.
    EXPECT_EQ(label->getSize().height, 20);
    EXPECT_EQ(nodes()[0]->position(), (Point{0, 4}));
    EXPECT_EQ(nodes()[1]->position(), (Point{10, 0}));
    EXPECT_EQ(nodes()[2]->position(), (Point{30, 4}));

    // An image wider than the 15 allowed still gets a line to itself.
    EXPECT_EQ(lines("價" + image + image, 15), "價/#/#");
    // Images without a picture to show leave no node and take no room.
    EXPECT_EQ(lines("價<img src=none.png />值<img />"), "價值");
    lines("<img src='resource/item/3.png' scale=0.5/>甲<img src='resource/item/3.png' rotate=90 "
          "visible=false />乙");
    // Without the space, the value is the text `0.5/` and not a number, so the image keeps its
    // full width of 40.
    EXPECT_EQ(nodes()[1]->position().x, 40) << "the slash belongs to the scale";
    EXPECT_EQ(nodes()[2]->boundingBox().x, 50) << "a turned image stays in its place";
    // The invisible image still takes its 40, so 乙 starts at 50 + 40 = 90.
    EXPECT_EQ(nodes()[3]->position().x, 90);

    lines("甲<img src=E50001 width=30 />乙");
    EXPECT_EQ(nodes()[1]->boundingBox(), (Rect{10, 0, 30, 60}));
}

TEST_F(RichLabelTest, TellsWhatLinkIsTapped) {
    std::string told;
    const auto listener = [&](std::string_view flag, const Value& value, RichLabel&, Point, bool is_tap) {
        told += std::string(flag) + "=" + toText(value) + (is_tap ? "," : " dragged,");
    };
    // Four characters of 10 from x = 100 on, so the taps at 105, 115, 125 and 135 hit one each.
    // The last has href=false, which counts as no link.
    label->setString("甲<div href=xxx>乙</div><div click=5>丙</div><div href=false>丁</div>");
    label->addTouchLinkListener(listener);
    const auto tapAll = [&] {
        told.clear();
        for (const double x : {105, 115, 125, 135}) theTouches().tap({x, 106});
        return told;
    };
    EXPECT_EQ(tapAll(), "=,href=xxx,click=5,=,");
    // With a list of names, other attributes no longer make a link: the tap on click=5 is told
    // like plain text.
    label->addTouchLinkListener(listener, {"href"});
    EXPECT_EQ(tapAll(), "=,href=xxx,=,=,");

    told.clear();
    theTouches().begin({138, 106});
    theTouches().end({115, 106});
    theTouches().begin({115, 106});
    theTouches().cancel();
    // The two gestures together give a single call, with is_tap false. touch_began keeps the point
    // of the later touch.
    EXPECT_EQ(told, "href=xxx dragged,");
    EXPECT_EQ(label->touch_began, (Point{115, 106}));

    Node* touched = nullptr;
    label->addTouchEventListener([&](Node& area) { touched = &area; });
    // The event listener takes the place of the link listener, so nothing more is told.
    EXPECT_EQ(tapAll(), "");
    EXPECT_EQ(touched->contentSize(), label->getSize());
}

TEST_F(RichLabelTest, UnderlinesLinksOnly) {
    label->setString("<div fontcolor=#0000fe>甲</div>");
    const size_t letter = pixels({0, 0, 254});
    label->setString("<div click=1 fontcolor=#0000fe>甲</div>");
    EXPECT_EQ(pixels({0, 0, 254}), letter);
    label->setString("<div href=1 fontcolor=#0000fe>甲</div>");
    // The surplus over the bare letter is the underline, which the click link above does not get.
    EXPECT_NEAR(pixels({0, 0, 254}), letter + 22, 2);
}

TEST_F(RichLabelTest, LaysATextOutOnlyWhenItChanges) {
    build().Lang_en = true;
    // Both texts translate to the same "A", so the second setString finds nothing changed and must
    // keep the very same node.
    game.the<Language>().Lang = Table::record({{"甲", "A"}, {"乙", "A"}});
    label->setString("甲");
    EXPECT_EQ(label->getString(), "A");
    const Node* node = nodes()[0];
    label->setString("乙");
    EXPECT_EQ(nodes()[0], node);

    label->setString("丙丁");
    label->setMaxWidth(10);
    // A new width alone leaves the old layout of one line. Passing true lays the text out again,
    // in two lines of 10 by 12.
    EXPECT_EQ(label->getSize(), (Size{20, 12}));
    label->setMaxWidth(10, true);
    EXPECT_EQ(label->getSize(), (Size{10, 24}));
    label->setString("");
    EXPECT_EQ(label->getSize(), Size());
}

TEST_F(RichLabelTest, ShowsEveryTextWhateverItsMarkup) {
    // Stray brackets, unmatched tags, a lone UTF-8 lead byte and sizes far out of range, to be
    // joined at random.
    const std::string parts[] = {
        "讀",
        "讀",
        "\n",
        ">",
        "</div>",
        "</i>",
        "<b>",
        "<>",
        "<div>",
        "\xE4",
        "/>",
        "<img>",
        "<div/>",
        "<div =>",
        " a=b ",
        "1234567890123456789012",
        "<img src=E1 width=1e300 height=-1e300>",
        "<img src=resource/campicon/1.png scale=1e300 rotate=1e300 />",
        "<div fontsize=1e300 glow=#ff0000>",
        "<div fontsize=-1 outline=1e300,#1 shadow=1e300,-1e300,1e300,#000000 fontname=/dev/null>",
    };
    // The fixed seed makes each run try the same texts.
    std::mt19937 random(1);
    for (int round = 0; round < 200; ++round) {
        std::string text;
        for (int count = 0; count < 12; ++count) text += parts[random() % std::size(parts)];
        // Counts the second byte of 讀, which occurs in no other part, so the count holds however
        // the text was cut and whatever separators lines() adds.
        const auto readable = [](const std::string& text) { return std::ranges::count(text, "讀"[1]); };
        EXPECT_EQ(readable(lines(text, 100)), readable(text)) << text;
        // Runs a frame as well, so the extreme sizes get past the layout.
        theClock().step();
    }
}

TEST_F(RichLabelTest, HasNoGroupBeyondItsLast) {
    label->setString("one<div fontcolor=#ff0000>two</div>");
    // Two styles make two groups, numbered from 1, and nodes() relies on the empty result behind
    // the last one.
    EXPECT_TRUE(label->getElementsWithGroup(2));
    EXPECT_FALSE(label->getElementsWithGroup(3));
    EXPECT_FALSE(label->getElementsWithGroup(0));
}
