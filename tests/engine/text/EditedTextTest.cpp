/*
 * Types, deletes and moves through EditedText and compares its text and caret after each step.
 * Positions, lengths and the limit count UTF-16 units, but editing goes by whole visible
 * characters, so a step may cover several units. What a field accepts depends on its lines and
 * rules, which are set before anything is typed.
 */
#include "engine/text/EditedText.h"

#include <gtest/gtest.h>

#include "engine/text/WholeCharacters.h"

namespace Engine {
namespace {

TEST(EditedTextTest, TypesDeletesAndSelects) {
  EditedText edited;
  EXPECT_TRUE(edited.Type(u"ab\U0001F600c\n"));
  EXPECT_EQ(edited.Text(), u"ab\U0001F600c") << "one line has no breaks";
  // The caret goes from 5 to 4, right behind the pair, so deleting takes units 2 and 3 and leaves
  // it at 2.
  edited.Move(-1);
  EXPECT_TRUE(edited.DeleteBefore());
  EXPECT_EQ(edited.Text(), u"abc") << "a pair goes as one";
  EXPECT_EQ(edited.Caret(), 2);
  edited.Move(-1, true);
  EXPECT_EQ(edited.Selection(), u"b");
  EXPECT_TRUE(edited.Type(u"xyz"));
  EXPECT_EQ(edited.Text(), u"axyzc");
  edited.SelectAll();
  // With a selection, a step to the left goes to the selection's start, not one back from its end.
  edited.Move(-1);
  EXPECT_EQ(edited.Caret(), 0);
  EXPECT_FALSE(edited.DeleteBefore());
  EXPECT_TRUE(edited.DeleteBehind());
  EXPECT_EQ(edited.Text(), u"xyzc");
  // Too far a place is cut to the text's end, and the shorter text then pulls the caret back to 1.
  edited.MoveTo(99);
  edited.SetText(u"q");
  EXPECT_EQ(edited.Caret(), 1);
}

TEST(EditedTextTest, NothingIsCutInsideACharacter) {
  EditedText edited;
  // "ab" and the pair need 4 units, so the pair is left out whole although one unit is free. That
  // unit later takes the "c" of "cd", at the caret, which is still at 0.
  edited.limit = 3;
  EXPECT_TRUE(edited.SetText(u"ab\U0001F600"));
  EXPECT_EQ(edited.Text(), u"ab");
  EXPECT_FALSE(edited.Type(u"\U0001F600"));
  EXPECT_TRUE(edited.Type(u"cd"));
  EXPECT_EQ(edited.Text(), u"cab");
  // Zero means no limit, so the pair fits.
  edited.limit = 0;
  edited.SetText(u"\U0001F600");
  edited.MoveTo(1);
  EXPECT_EQ(edited.Caret(), 0);
}

TEST(EditedTextTest, TheCaretPassesWholeCharacters) {
  struct Case {
    std::u16string_view character, afterBackspace;
  };
  const Case cases[] = {
      {u"\U0001F1E9\U0001F1EA", u""},        // a flag
      {u"\U0001F469\u200D\U0001F467", u""},  // a family
      {u"\U0001F44D\U0001F3FD", u""},        // a thumb with its skin tone
      {u"1\uFE0F\u20E3", u""},               // a key
      {u"e\u0301", u"e"},                    // marks are typed after their letter
      {u"\u0E17\u0E35\u0E48", u"\u0E17\u0E35"},
  };
  // Regional letters join two by two into flags of 4 units each, so the borders go from 4 to 8 and
  // 12.
  EXPECT_EQ(CharacterBorders(u"\U0001F600\U0001F600\U0001F1E9\U0001F1EA\U0001F1EB\U0001F1F7"),
            std::vector<int32_t>({0, 2, 4, 8, 12}));
  for (const Case& test : cases) {
    const auto length = static_cast<int32_t>(test.character.size());
    EditedText edited;
    edited.Type(u"a" + std::u16string(test.character) + u"b");
    edited.Move(-1);
    EXPECT_EQ(edited.Caret(), 1 + length);
    edited.Move(-1);
    EXPECT_EQ(edited.Caret(), 1);
    edited.Move(1);
    EXPECT_EQ(edited.Caret(), 1 + length);
    edited.DeleteBefore();
    EXPECT_EQ(edited.Text(), u"a" + std::u16string(test.afterBackspace) + u"b");
    // Behind "ab" one unit too few is left for the character, which is dropped whole, and "c"
    // still finds room.
    edited.limit = 1 + length;
    edited.SetText(u"");
    edited.Type(u"ab" + std::u16string(test.character) + u"c");
    EXPECT_EQ(edited.Text(), u"abc") << "no room for a part of one";
  }
}

TEST(EditedTextTest, PastedBreaksAndTabsStillSeparateWords) {
  struct Case {
    InputLines lines;
    std::u16string_view accepted;
  };
  // A tab becomes a blank. Where breaks are not kept, "\r\n" becomes one blank and the last break
  // leaves nothing; elsewhere both become "\n".
  const Case cases[] = {{InputLines::Single, u"Ann 7 Bo 8"},
                        {InputLines::SeveralWithSubmit, u"Ann 7 Bo 8"},
                        {InputLines::SeveralWithLineBreaks, u"Ann 7\nBo 8\n"}};
  for (const Case& test : cases) {
    EditedText edited;
    edited.lines = test.lines;
    edited.Type(u"Ann\t7\r\nBo\t8\n");
    EXPECT_EQ(edited.Text(), test.accepted);
  }
  EditedText number;
  number.rules = InputRules::Of(InputContent::IntegerNumber);
  number.Type(u"1\t2");
  EXPECT_EQ(number.Text(), u"12");
}

TEST(EditedTextTest, AcceptsWhatTheFieldIsFor) {
  struct Case {
    InputContent content;
    std::u16string_view typed, accepted;
  };
  // Characters that do not fit are skipped and the rest goes on: the second minus, point or @
  // falls out, as do blanks and points that are doubled or stand at the start or end.
  const Case cases[] = {
      {InputContent::Standard, u"a 1-金", u"a 1-金"},
      {InputContent::IntegerNumber, u"-1-2.3a", u"-123"},
      {InputContent::DecimalNumber, u"-1.5.2", u"-1.52"},
      {InputContent::Alphanumeric, u"a_B 9金", u"aB9"},
      {InputContent::Name, u" anna  o'neil3", u"Anna O'Neil"},
      {InputContent::EmailAddress, u".me..x@b@c.de ", u"me.x@bc.de"},
      {InputContent::Pin, u"12ab", u"12"},
  };
  for (const Case& test : cases) {
    EditedText edited;
    edited.rules = InputRules::Of(test.content);
    edited.Type(test.typed);
    EXPECT_EQ(edited.Text(), test.accepted);
  }
  EditedText secret;
  secret.rules = InputRules::Of(InputContent::Password);
  secret.Type(u"abc");
  EXPECT_EQ(secret.ShownText(), u"***");
  EXPECT_EQ(secret.Text(), u"abc");
}

}  // namespace
}  // namespace Engine
