#include "ScriptFixture.h"

using namespace Engine;

namespace {

struct PatternModuleTest : ScriptTest {
  PatternModuleTest() {
    scripts = ScriptState::Make();
    scripts->AddNativeModule("lpeg");
    Run("lpeg = require 'lpeg' long = lpeg.P(('x'):rep(1000000))");
  }
};

TEST_F(PatternModuleTest, PatternsWithMoreNodesThanLPegCanCountAreRefused) {
  for (const char* pattern :
       {"lpeg.P(-2147483648)", "lpeg.P(1 << 40)", "lpeg.Ct(math.mininteger)", "lpeg.match(2147483647, 'x')",
        "lpeg.P('x') ^ 2147483647", "lpeg.P('x') ^ -2147483648", "lpeg.P(('x'):rep(32768)) ^ 65535", "long ^ '65535'",
        "long * long * long", "long + ('x'):rep(2000000)", "1073741825 - long", "lpeg.P { long, a = long, b = long }",
        "long:Cg() * { long, a = long }", "getmetatable(long).__mul(long, ('x'):rep(2000000))"}) {
    EXPECT_EQ(Run(std::string("return ") + pattern), "Test:1: the pattern is longer than 2097152 characters")
        << pattern;
  }
  EXPECT_EQ(Run("return (long * -1):match(('x'):rep(1000000))"), "1000001");
}

// A metamethod could add to the grammar while LPeg reads it.
TEST_F(PatternModuleTest, AGrammarIsReadOnce) {
  EXPECT_EQ(Run(R"(
    local grammar = setmetatable({ 'first' }, { __index = function(rules)
      for i = 1, 128 do rules['rule' .. i] = long end
      return long
    end })
    return lpeg.P(grammar))"),
            "Test:6: grammar has no initial rule");
}

TEST_F(PatternModuleTest, CapturesInOthersHaveRoomForTheirTexts) {
  EXPECT_EQ(Run(R"(
    local nested = (lpeg.Cp() * 1) ^ 0
    for i = 1, 190 do nested = lpeg.C(nested) end
    local count = 0
    for length = 1, 1000 do
      coroutine.wrap(function() count = count + select('#', nested:match(('a'):rep(length))) end)()
    end
    return count)"),
            std::to_string(190 * 1000 + 1000 * 1001 / 2));
}

TEST_F(PatternModuleTest, MatchTimeCapturesCanLookAhead) {
  EXPECT_EQ(Run(R"(
    local word = lpeg.C(lpeg.R'az' ^ 1)
    local price = lpeg.Cmt(word, function(subject, position, name) return name == 'buy', 7 end)
    return (#price * word):match('buy gems'))"),
            "buy");
}

}  // namespace
