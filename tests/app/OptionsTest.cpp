/*
 * Checks that ParseOptions fills in the options from a list of arguments, and that it throws
 * UsageError for unknown, incomplete or contradictory ones.
 */
#include "app/Options.h"

#include <gtest/gtest.h>

#include "engine/device/RepositoryFolder.h"

TEST(Options, ReadsWhatIsAsked) {
  const Options options = ParseOptions({"--frames", "300", "--step", "0.016", "--offline", "--script", "try.lua"});
  EXPECT_EQ(options.frames, 300);
  EXPECT_EQ(options.step, 0.016);
  EXPECT_TRUE(options.offline);
  EXPECT_EQ(options.script, "try.lua");
  // Not among the arguments above, so this is the default.
  EXPECT_EQ(options.content, Engine::RepositoryFolder() + "/content");
}

TEST(Options, RefusesWhatItDoesNotKnow) {
  // Several of these pass a careless parser: "3x" starts with a number, "nan" and "inf" are valid
  // floating-point text, 65536 is one above the highest port, and "::1:80" has more than one
  // colon. The last line has two options that exclude each other.
  const std::vector<std::vector<std::string>> wrong = {{"--frame", "3"},
                                                       {"--frames"},
                                                       {"--frames", "3x"},
                                                       {"--frames", "-1"},
                                                       {"--step", "nan"},
                                                       {"--step", "inf"},
                                                       {"--step", "1e9"},
                                                       {"--script", ""},
                                                       {"--server", "example.com"},
                                                       {"--server", "example.com:x"},
                                                       {"--server", "example.com:65536"},
                                                       {"--server", "::1:80"},
                                                       {"--offline", "--server", "example.com:1"}};
  for (const auto& arguments : wrong) {
    EXPECT_THROW(ParseOptions(arguments), UsageError) << arguments[0] << " " << arguments.back();
  }
}
