#include "fixture.h"

#include "gm/scripting/script.h"
#include "platform/graphics/font.h"
#include "platform/system/downloads.h"
#include "platform/system/workers.h"
#include "services/path_tool.h"
#include "support/web_server.h"
#include "window/rich_text/rich_label.h"

#include <filesystem>

namespace quest {
namespace {

namespace fs = std::filesystem;

/// A game beside a folder and a server that are none of its business.
struct DoorsTest : GmTest {
    DoorsTest() {
        theFiles().setWritablePath(device.writablePath() + "game");
        Files::makeFolder(theFiles().downloadPath());
        Files::makeFolder(outside);
        writeFile(outside + "picture.png", Bitmap(7, 7).png());
        writeFile(outside + "file.quorvel", "");
        writeFile(outside + "table.data", "value\nsecret = 1");
        writeFile(PathTool::getVoicePath("silence"), std::string("QVM1\0\0\0\0", 8));
        content.put("/res/file", {"from the content server"});
        build().CDN_RES_GY_URL = content.address("/res");
        build().URL_PATH->set("update", content.address());

        game.names.set("outside", outside);
        game.names.set("content", build().CDN_RES_GY_URL);
        game.names.set("stranger", stranger.address());
        game.names.set("downloads", theFiles().downloadPath());
        game.names.set("from_project", fs::relative(outside).string());
        game.names.function("told", [] {});
        theClock().on_error = [](const std::exception&) {};
    }

    Value type(std::string_view code) {
        Value answer;
        theClock().guard([&] { answer = game.the<Script>().evaluate(code); });
        game.the<Downloads>().finish();
        theWorkers().finish();
        theClock().step();
        return answer;
    }
    std::map<std::string, std::optional<std::string>> filesOutside() const {
        std::map<std::string, std::optional<std::string>> files;
        for (const auto& entry : fs::directory_iterator(outside))
            files[entry.path()] = readFile(entry.path());
        return files;
    }

    Files device;
    const std::string outside = device.writablePath() + "outside/";
    test::WebServer content, stranger;
};

TEST_F(DoorsTest, TypedCodeReachesNoOtherFileAndNoOtherServer) {
    ASSERT_EQ(
        type("GameLibrary:speex_decode(PathTool.getVoicePath('silence'), PathTool.getVoicePath('heard'))"),
        Value(true));
    type("DownloadThread:download(content .. '/file', downloads .. 'file', 'told')");
    ASSERT_EQ(theFiles().read("file"), "from the content server");

    const auto before = filesOutside();
    for (const char* code : {
             "DownloadThread:download(content .. '/file', outside .. 'picture.png', 'told')",
             "DownloadThread:download(content .. '/file', downloads .. '../../../outside/new', 'told')",
             "DownloadThread:download(stranger .. '/file', downloads .. 'file', 'told')",
             "CDN_RES_GY_URL = stranger  DownloadThread:download(stranger .. '/file', downloads .. 'file', "
             "'told')",
             "URL_PATH.update = stranger  check_min_ver(told, true)",
             "URL_PATH = {update = stranger}  check_min_ver(told, true)",
             "GameLibrary:speex_decode(PathTool.getVoicePath('silence'), outside .. 'picture.png')",
             "callSpeexDecode(PathTool.getVoicePath('silence'), outside .. 'new')",
             "ResourcesLoadMgr:mkdir(outside .. 'new')",
             "ResourcesLoadMgr:checkFinish('ui', '../../../outside/file')",
             "ResourcesLoadMgr:checkResExist('../../../outside/file', {})",
             "ResourcesLoadMgr:renameFile('../../../outside/file')",
             "require(from_project .. '/table')",
             "PathTool.isFileExist(outside .. 'picture.png')",
             "readBinaryFile(outside .. 'picture.png')",
             "createImage(nil, outside .. 'picture.png').contentSize.width == 7",
         }) {
        EXPECT_FALSE(type(code)) << code;
        EXPECT_EQ(filesOutside(), before) << code;
        EXPECT_TRUE(stranger.asked().empty()) << code;
    }
}

TEST_F(DoorsTest, MarkupNamesOnlyTheGamesResources) {
    const std::string photo = PathTool::getPhotoPath() + "mine.png";
    writeFile(photo, Bitmap(7, 7).png());
    const auto label = createRichLabel();
    const auto shows = [&](const std::string& source) {
        label->setString("<img src=" + source + " />");
        return !label->getSize().isEmpty();
    };
    EXPECT_TRUE(shows("resource/common/common.png"));
    EXPECT_FALSE(shows(outside + "picture.png"));
    EXPECT_FALSE(shows(photo));
    EXPECT_FALSE(shows("/proc/self/status"));

    Fonts& fonts = game.the<Fonts>();
    const std::string installed = "/usr/share/fonts/opentype/noto/NotoSansCJK-Regular.ttc";
    fs::create_symlink(installed, theFiles().downloadPath() + "own.ttc");
    EXPECT_NE(&fonts.get("own.ttc"), &fonts.get());
    for (const std::string& name :
         {installed, std::string("./own.ttc"), theFiles().downloadPath() + "own.ttc"})
        EXPECT_EQ(&fonts.get(name), &fonts.get()) << name;
}

}
}
