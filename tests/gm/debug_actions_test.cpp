#include "fixture.h"

#include "core/log.h"
#include "services/native_layer.h"
#include "services/sys_env.h"
#include "window/dialogs/error_message.h"

namespace quest {
namespace {

TEST_F(GmTest, TheMessageWindowFollowsTheLog) {
    gm().actions.showOutput();
    for (int line = 1; line <= 60; ++line) game_print("line " + std::to_string(line));
    theClock().run(1.1);
    const std::string text(ErrorMessage::getInstance().msg.value_or(""));
    EXPECT_TRUE(text.starts_with("line 60\nline 59\n"));
    EXPECT_TRUE(text.ends_with("line 31\n"));
    ErrorMessage::getInstance().close();
    game_print("later");
    theClock().run(2);
    EXPECT_FALSE(ErrorMessage::getInstance().msg);
}

TEST_F(GmTest, ResourcesForNewPlayersAreListedOnce) {
    gm().actions.saveResourcesList();
    const size_t count = SysEnv::getInstance().loadResourcesFile()->length();
    EXPECT_EQ(count, 26u);
    gm().actions.saveResourcesList();
    EXPECT_EQ(SysEnv::getInstance().loadResourcesFile()->length(), count);
}

TEST_F(GmTest, RandomTapsHideTheCommandBoxUntilTheyStop) {
    gm().actions.random_click();
    EXPECT_FALSE(gm().gm_editbox->isVisible());
    theClock().run(2);
    gm().actions.random_click();
    EXPECT_TRUE(gm().gm_editbox->isVisible());
}

}
}
