/*
 * Checks that a saved fastest server is passed over for one choice when it was chosen before and
 * no answer was noted.
 */
#include "startup/loading/InitRequest.h"

#include <gtest/gtest.h>

#include "core/settings/Const.h"
#include "support/GameWorld.h"

namespace {

TEST(ChooseEndPoint, LeavesTheFastestServerOfTheLastRunWhenItGivesNoAnswer) {
  GameWorld world;
  Const::IS_RELEASE = false;
  Const::s_init_host = "default";
  Const::s_init_port = 1;
  world.Write("NetSelectionResult/dev/net_selection_result.json",
              R"({"result_list":[{"m_net_name":"near","m_domain":"fastest","m_port":2}]})");
  const auto choose = [] { return Startup::ChooseEndPoint().host; };
  // Choosing marks the server as unanswered. The second choice therefore takes the default, the
  // third tries the saved one again, and NoteAnswer lets the fourth keep it.
  EXPECT_EQ(choose(), "fastest");
  EXPECT_EQ(choose(), "default");
  EXPECT_EQ(choose(), "fastest");
  Startup::NoteAnswer();
  EXPECT_EQ(choose(), "fastest");
}

}  // namespace
