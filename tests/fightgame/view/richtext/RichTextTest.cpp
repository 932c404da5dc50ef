/*
 * Checks rich text on its way from markup to mesh: the parser's two passes, line breaking, colours
 * and lines, link taps, picture nodes and changes of the font's texture. Reading the lines or the
 * preferred size after a change already gives the new layout, while mesh, picture nodes and
 * adapted rectangles follow when the world steps. Many expectations are exact positions that rest
 * on the fixed metrics of the test font. Later cases use huge and random markup to hold the label
 * to its limits of time and consistency.
 */
#include <chrono>
#include <cmath>

#include "engine/canvas/Canvas.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/LayoutGroup.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/render/Texture.h"
#include "engine/scene/NodeRectangle.h"
#include "engine/text/Font.h"
#include "engine/values/Format.h"
#include "engine/values/Numbers.h"
#include "engine/values/TypeInfo.h"
#include "fightgame/view/PanelWorld.h"
#include "fightgame/view/panels/GUIMgr.h"
#include "fightgame/view/richtext/UIRichText.h"
#include "fightgame/view/richtext/UIRichTextMgr.h"
#include "fightgame/view/widgets/UIItem.h"
#include "framework/config/csv/ResourceList.h"

namespace MavoGame {
namespace {

using Engine::Colour32, Engine::Format, Engine::Vector2;

std::string Repeated(std::string_view piece, size_t times) {
  std::string text;
  for (size_t index = 0; index < times; ++index) text += piece;
  return text;
}

TEST(RichMarkup, TheTwoParsesFindTheirTags) {
  GameWorld world;
  // Scan lists tags as position:length:kind and value, sorted because pairs promises no order.
  // Match lists the mask as position:code and parameter; Lua counts the mask from 1, so index - 1
  // restores the position by which the parameters are keyed.
  world.Run(R"(Parser = MavoGame.UIRichTextParser
    function Scan(markup)
      local text, map = Parser.Parse(markup)
      local found = {}
      for position, item in pairs(map) do
        table.insert(found, position .. ":" .. item.length .. ":" .. tostring(item.type) .. (item.value or ""))
      end
      table.sort(found)
      return table.concat(found, " ")
    end
    function Match(markup)
      local text, mask, param = Parser.Parse(markup, true)
      local found = {}
      for index, code in ipairs(mask) do
        if code > 0 then table.insert(found, index - 1 .. ":" .. code .. param[index - 1]) end
      end
      return table.concat(found, " ")
    end)");
  const std::string longLink = "<p=" + std::string(996, 'x') + ">";
  // Positions are UTF-16 units in the text after <r> has become a newline: the emoji takes 2 and
  // the newline 1, so the picture tag stands at 3. A mask code is the kind times 1000 plus the
  // tag's length: 4010 is kind 4 with 10 units, 10003 is kind 10 with 3. The passes differ in what
  // they accept. Scan takes three colour digits and a link of 1000 units, Match takes neither, but
  // Match also finds the <u> inside a link's argument.
  const std::tuple<std::string, std::string, std::string> cases[] = {
      {"<b>ab</b>", "0:3:Bold 5:4:Bold_end", "0:10003<b> 5:11004</b>"},
      {"😀<r><e=12>", "3:6:Img12", "3:100612"},
      {"<ex12><e=><B><", "0:6:Img12", ""},
      {"<<b>", "", "1:10003<b>"},
      {"<c=f00><c=00FF00>", "0:7:Colorf00 7:10:Color00FF00", "7:401000FF00"},
      {"<p=a\nb><s=1x>", "0:7:Urla\nb 7:6:Size1x", ""},
      {"<p=>><p=<u>", "5:6:Url<u", "0:2005> 5:2006<u 8:8003<u>"},
      {longLink, "0:1000:Url" + std::string(996, 'x'), ""}};
  for (const auto& [markup, scanned, matched] : cases) {
    // Handing the markup over as a global spares escaping its newlines and brackets in the script.
    world.SetGlobal("markup", markup);
    EXPECT_EQ(world.Run("return Scan(markup)"), scanned) << markup;
    EXPECT_EQ(world.Run("return Match(markup)"), matched) << markup;
  }
  // A newline is appended in both calls. With false the <r> stays as it is, otherwise it turns
  // into a newline as well.
  EXPECT_EQ(world.Run("return Parser.Parse('a<r>') .. Parser.Parse('a<r>', false) .. Parser.RTF_FORMAT_link_start"),
            "a\n\na<r>\n<p={0}>");
  EXPECT_EQ(world.Run("return Parser.IsPunctuation('。') and not Parser.IsPunctuation(';')"), "True");
}

TEST(RichMarkup, AScriptsOwnPatternIsRecordedInUnits) {
  GameWorld world;
  // The emoji fills units 0 and 1, so the first match starts at 2 with length 6 (code 1006) and
  // the second at 9 with length 3. The optional group is absent in [b], which leaves its parameter
  // empty. A pattern without groups records the whole match, and the empty matches that "<u>|"
  // allows record nothing.
  EXPECT_EQ(world.Run(R"lua(local Parse, Kind = MavoGame.UIRichTextParser.ParseSingle, MavoGame.ERTF_Type
    local mask, param = Parse("😀[好:12]a[b]", "\\[(.)(?::(\\d+))?\\]", Kind.Img)
    local _, whole = Parse("a<u>", "<u>|", Kind.Underline)
    return table.concat(mask, " ") .. "/" .. param[2] .. "/" .. param[9] .. "/" .. whole[1] .. whole.Count)lua"),
            "0 0 1006 0 0 0 0 0 0 1003 0 0/12//<u>1");
}

TEST(RichMarkup, ChatShortcutsBecomeImageTags) {
  // At most two digits are taken, so /123 is picture 12 followed by a 3, and the zero of /05 is
  // dropped. A slash without a digit after it stays as text, as does the first of two slashes.
  EXPECT_EQ(UIRichTextParser::ConvertChatStringToRichText("/05ab a/b /123 /1x /1/2 //3 好/ /7"),
            "<e=5>ab a/b <e=12>3 <e=1>x <e=1><e=2> /<e=3> 好/ <e=7>");
}

// The test font at size 28: a letter is 14 wide, 28 high, and reaches 6 below the baseline.
class RichText : public testing::Test {
 protected:
  RichText() {
    // The pivot at the top left makes positions run right from 0 and down from 0. The width of 100
    // is what the wrapping cases break against.
    root = BuildNodes(R"(<Node name="root"><Canvas mode="BeforeCamera"/><CanvasReceiver/>
      <Node name="text" pivot="0 1" size="100 200"><MavoGame.UIRichText/></Node></Node>)");
    text = root->GetBelow<UIRichText>();
    text->SetFont(Engine::Font::TestFont());
    world.SetGlobal("text", text);
    world.Step();
  }

  const LineData& Line(size_t index = 0) const { return text->Lines()[index]; }
  // The quads of a kind, as "left..right", with "|" between lines.
  std::string Spans(CharType kind) const {
    // Corner 0 is the top left and corner 1 the top right, so their x values are the two edges.
    std::string spans;
    for (const LineData& line : text->Lines()) {
      // Lines are told apart by address. Every line after the first writes its bar even when it
      // has no quads, so an empty line shows as "||".
      if (&line != &Line()) spans += "|";
      for (const CharData& quad : line.charDatas) {
        if (quad.cType == kind) spans += Format("[{0} {1}]", quad.vertices[0].position.x, quad.vertices[1].position.x);
      }
    }
    return spans;
  }

  // Declared first, so the world exists before the constructor builds nodes in it and outlives the
  // two plain pointers into its scene.
  GameWorld world;
  Engine::Node* root;
  UIRichText* text;
};

TEST_F(RichText, AnUnknownPictureTakesItsRoomInTheLine) {
  UIItem::SetRichText(root, "text", "ab<e=1>cd");
  EXPECT_EQ(text->Lines().size(), 2u);
  // Letters are 14 wide with 8 between them, so "ab" ends at 36. The picture takes 48 from 44 to
  // 92, and "c" no longer fits into 100. The heights are 48 for the picture's line and 40 for the
  // next.
  EXPECT_EQ(world.Run("return text.preferredWidth .. ' ' .. text.preferredHeight"), "92.0 88.0");
  world.Step(2);
  // The node sits at the picture's middle, 44 + 24 = 68. The letters of that line stand on its
  // lower edge at -48. The sum of 104 is 68 plus 36, the right edge of "d".
  EXPECT_EQ(text->GetNode().Find("rtf_img_1")->LocalPosition(), Engine::Vector3(68, -24, 0));
  EXPECT_EQ(Line().charDatas[0].vertices[3].position, Vector2(0, -48));
  EXPECT_EQ(world.Run("return text.m_Lines[0].assetDatas[0].x + text.m_Lines[1].charDatas[1].vertices[2].position.x"),
            "104");
}

TEST_F(RichText, CombiningMarksStandOverTheirLetters) {
  GameWorld::UseResourcesOfGame();
  text->SetFont(Engine::Resources::Load<Engine::Font>("fonts/DejaVuSans"));
  world.Run("text.text = 'Ex'");
  const float width = text->PreferredWidth();
  world.Run("text.text = 'E\\u{302}\\u{301}x'");
  // Marks must not advance the pen: "E" with two marks and an "x" is as wide as "Ex".
  EXPECT_EQ(text->PreferredWidth(), width);
  const auto middle = [&](size_t quad) {
    return (Line().charDatas.at(quad).vertices[0].position + Line().charDatas.at(quad).vertices[2].position) / 2;
  };
  // Quads 1 and 2 are the marks. Each must be centred on the letter within 5 units and stand
  // higher than the quad before it, so two marks stack and do not overlap.
  for (const size_t mark : {1, 2}) {
    EXPECT_NEAR(middle(mark).x, middle(0).x, 5) << mark;
    EXPECT_GT(middle(mark).y, middle(mark - 1).y) << mark;
  }
}

TEST_F(RichText, LinesBreakByCharacter) {
  // A soft hyphen takes no room until a line breaks at it; then it is drawn, which gives "abc-"
  // and "de". A zero-width space allows a break and draws nothing. Three lines with a spacing of 5
  // are 3 * 40 + 2 * 5 = 130 high. A letter that reaches the custom width starts a new line, even
  // when it is the first one. Size 9999 is held down to a glyph 250 wide, and a tag cut by
  // maxChars shows as letters.
  const std::tuple<const char*, const char*, const char*> cases[] = {
      {"text.text = ''", "", "0 0"},
      {"text.text = 'a b'", "[0 14][44 58]", "58 40"},
      {"text.text = 'a\\u{AD}b\\u{FE0F}\\u{FEFF}c'", "[0 14][22 36][44 58]", "58 40"},
      {"text.text = 'a\\u{AD}bc\\u{AD}de'", "[0 14][22 36][44 58][66 80]|[0 14][22 36]", "80 80"},
      {"text.text = 'ab\\u{200B}c<c=f00>de</c>\\u{200B}f'", "[0 14][22 36]|[0 14][22 36][44 58][66 80]", "80 80"},
      {"text.text = 'a<r>\\nb' text.lineSpacing = 5", "[0 14]||[0 14]", "14 130"},
      {"text.text = 'ab' text.isCustomWidthToNewLine = true text.customWidthToNewLine = 36", "[0 14]|[0 14]", "14 85"},
      {"text.customWidthToNewLine = 10 text.text = 'a'", "|[0 14]", "14 85"},
      {"text.text = '😀' text.horizontalOverflow = Engine.HorizontalOverflow.Overflow", "[0 14][22 36]", "36 40"},
      {"text.text = '\\xff<s=9999>a<s=-1>b</s>c' text.offCharX = 0", "[0 28][28 278][278 279][279 293]", "293 500"},
      {"text.verticalOverflow = Engine.VerticalOverflow.Truncate text.lineHeght = 90 text.text = 'a\\nb\\nc\\nd'",
       "[0 14]|[0 14]", "14 275"},
      {"text.text = 'a<b>' text.maxChars = 3", "[0 14][14 28][28 42]", "42 90"},
      {"text.maxChars = -5", "", "0 90"},
      {"text.maxChars = 99 text.text = '<b>' text.enableRichText = false", "[0 14][14 28][28 42]", "42 90"}};
  // The same label goes through all rows and keeps each property set on the way, so rows cannot be
  // reordered or removed singly. The gap of 8, for instance, is gone for every row after offCharX
  // becomes 0.
  for (const auto& [change, glyphs, size] : cases) {
    world.Run(change);
    EXPECT_EQ(Spans(CharType::Normal), glyphs) << change;
    EXPECT_EQ(Format("{0} {1}", text->PreferredWidth(), text->PreferredHeight()), size) << change;
  }
}

TEST_F(RichText, OnlyWhatIsMalformedOrUnmatchedShowsAsText) {
  world.Run("text.horizontalOverflow = Engine.HorizontalOverflow.Overflow");
  // Unmatched ends of links and underlines show as text, those of the other styles vanish. The
  // largest int32 is still a picture tag; one more overflows, so all 14 characters are shown.
  const std::pair<const char*, size_t> cases[] = {
      {"</p>", 4},   {"</u>", 4},   {"<e=x>", 5},          {"<s=1.5>", 7},        {"</d></c></s></b></i>", 0},
      {"<c=12>", 0}, {"<e=-7>", 0}, {"<e=2147483647>", 0}, {"<e=2147483648>", 14}};
  for (const auto& [markup, glyphs] : cases) {
    text->SetText(markup);
    EXPECT_EQ(Line().charDatas.size(), glyphs) << markup;
  }
  EXPECT_THAT(world.log.Texts(), testing::IsEmpty());  // impossible ids are not looked up
}

TEST_F(RichText, ColoursShadeTheGlyphsAndCutTheUnderline) {
  world.Run("text.horizontalOverflow = Engine.HorizontalOverflow.Overflow text.isNeedOutLine = true");
  // The letters lie at 0, 22, 44, 66 and 88. The underline is cut at 14, where the colour changes,
  // and ends with "b"; the strike is never closed and runs to 102. Twelve digits give a top and a
  // bottom colour. The malformed colour leaves the one before it in force, so "d" is red like "c",
  // and a single </c> returns to the text's own black.
  text->SetText("<u><d>a<c=f80>b</u><c=ff00000000ff>c<c=00zz00>d</c>e");
  EXPECT_EQ(Spans(CharType::UnderWire) + Spans(CharType::DeleteWire), "[0 14][14 36][0 102]");
  std::vector<Colour32> tops;
  for (const CharData& quad : Line().charDatas) tops.push_back(quad.vertices[0].color);
  const Colour32 black(0, 0, 0), orange(239, 128, 0), red(255, 0, 0);
  EXPECT_THAT(tops, testing::ElementsAre(black, black, orange, orange, red, red, black, black));
  EXPECT_EQ(Line().charDatas[5].vertices[2].color, Colour32(0, 0, 255));
  EXPECT_EQ(Line().charDatas.back().vertices[3].position.y, -26);  // half the glyphs' height above the bottom
  world.Step();
  // With the outline each of the 5 glyphs is drawn 5 times, while the 3 wires are drawn once, at 4
  // vertices a quad.
  EXPECT_EQ(text->GetMesh().VertexCount(), (5 * 5 + 3) * 4);

  // A second <u> starts the underline anew, so "a" has none. It goes on over the line break, and
  // an empty pair draws nothing.
  text->SetText("<u>a<u>b\nc</u><u></u>");
  EXPECT_EQ(Spans(CharType::UnderWire), "[22 36]|[0 14]");
}

TEST_F(RichText, UnderlinesAreWholePixelsThick) {
  text->SetText("<u>a</u>");
  for (const float scale : {0.7f, 1.44f, 2.3f}) {
    text->GetCanvas()->SetScaleFactor(scale);
    world.Step();
    // Vertices 0 to 3 are the letter and 4 to 7 its underline, so this is the wire's height from
    // top to bottom, turned into screen pixels by the scale.
    const float pixels = (text->GetMesh().Vertex(4).position.y - text->GetMesh().Vertex(6).position.y) * scale;
    EXPECT_NEAR(pixels, std::max(std::round(pixels), 1.0f), 1e-3f) << scale;
  }
}

TEST_F(RichText, TheBlockAndEachLineAreAligned) {
  text->SetText("a\nbc");
  world.Run("text.alignment = Engine.TextAnchor.MiddleCentre");
  // The block is 80 high in 200, so it starts at -60. Each line is centred by its own width: (100
  // - 14) / 2 = 43 and (100 - 36) / 2 = 32.
  EXPECT_EQ(Format("{0} {1} {2} {3}", Line(0).x, Line(0).y, Line(1).x, Line(1).y), "43 -60 32 -100");
  world.Run("text.alignment = Engine.TextAnchor.LowerRight");
  EXPECT_EQ(Vector2(Line().x, Line().y), Vector2(86, -120));
  // A block of 80 does not fit into 50. It then starts at the top edge, although the alignment is
  // to the bottom.
  text->Rect().SetHeight(50);
  EXPECT_EQ(Line().y, 0);
}

TEST_F(RichText, ATapOnALinkReportsItsArgumentAndADragDoesNot) {
  world.Run("heard = '' text.onLinkClick = function(argument) heard = heard .. argument .. ';' end");
  text->SetText("a<p=go on>bcde</p>f");
  const Engine::Node& node = text->GetNode();
  // The link wraps: "bcd" is on the first line and "e" on the second. Only the taps on "b" and "e"
  // report. The point at -5 is inside the line but above the glyphs, which begin at -12.
  for (const Vector2 point : {Vector2(7, -30), {30, -30}, {30, -5}, {7, -70}, {30, -70}}) TapNode(world, node, point);
  EXPECT_EQ(world.Run("return heard"), "go on;go on;");
  // The touch begins and ends on the same link, so only the movement between tells it from a tap.
  TouchNode(world, Engine::TouchPhase::Began, node, {25, -30});
  TouchNode(world, Engine::TouchPhase::Moved, node, {75, -30});
  TouchNode(world, Engine::TouchPhase::Ended, node, {75, -30});
  EXPECT_EQ(world.Run("return heard"), "go on;go on;");
}

TEST_F(RichText, TheAdaptiveSizeComesToRestAndOthersFollowIt) {
  Engine::Node* box = world.Make("box", root);
  world.SetGlobal("box", box);
  world.Run(R"(text.isAutoAdaptiveWidthHeight, text.text = true, "abcdef"
    fitter = text.node:AddComponent("UIContentSizeFitter") fitter.m_synWidthRect = box)");
  world.Step(3);
  // Wrapped text keeps its width of 100 and adapts its height to two lines. Without wrapping the
  // width is 6 * 14 + 5 * 8 = 124, and the box takes over the width.
  EXPECT_EQ(text->Rect().Size(), Vector2(100, 80));
  world.Run("text.horizontalOverflow = Engine.HorizontalOverflow.Overflow");
  world.Step(3);
  EXPECT_EQ(text->Rect().Size(), Vector2(124, 40));
  EXPECT_EQ(box->Rect()->Size().x, 124);
  // Once the size is reached no further change may be announced. Otherwise label and fitter would
  // keep each other laying out in every frame.
  text->GeometryChanged().Add([] { World::Note("laid out"); });
  world.Step(3);
  EXPECT_THAT(world.TakeTrace(), testing::IsEmpty());

  // In a grid it is the grid's size that holds.
  box->Add<Engine::GridLayout>()->SetCellSize({150, 50});
  text->GetNode().SetParent(box, false);
  world.Step(3);
  EXPECT_EQ(text->Rect().Size(), Vector2(150, 50));
  // Drops the notes of the move into the grid, so that only later changes would be seen.
  world.TakeTrace();
  world.Step(3);
  EXPECT_THAT(world.TakeTrace(), testing::IsEmpty());
}

TEST_F(RichText, ARebuiltFontTextureIsFollowedAndComesToRest) {
  world.UseResourcesOfGame();
  auto* font = Engine::Resources::Load<Engine::Font>("fonts/DejaVuSans");
  // Asks the font where the glyph lies now and compares that with the place stored in the label's
  // first quad. After a rebuilt texture an old layout points elsewhere. A label without quads
  // counts as not current.
  const auto isCurrent = [&](const UIRichText& label, char32_t first, int32_t size) {
    Engine::Glyph glyph;
    font->FindGlyph(first, size, Engine::FontStyle::Normal, glyph);
    for (const LineData& line : label.Lines()) {
      if (!line.charDatas.empty()) return line.charDatas[0].vertices[0].uv0 == glyph.topLeft;
    }
    return false;
  };
  text->SetFont(font);
  text->SetText("x");
  UIRichText* large = Engine::Instantiate(*text, root);
  // Sixteen glyphs of size 200 crowd the texture. The assertion on the version makes sure that a
  // rebuild took place, since the checks after it would prove nothing otherwise.
  large->SetText("<s=200>abcdefghijklmnop");
  ASSERT_GT(font->TextureVersion(), 0);
  EXPECT_TRUE(isCurrent(*large, 'a', 200));
  world.Step();
  EXPECT_TRUE(isCurrent(*text, 'x', 28));
}

// Its texture holds one glyph.
struct CrampedFont final : Engine::Font {
  bool Has(char32_t) const override { return true; }
  // Every lookup reports a rebuilt texture, so laying out one label makes the others stale, and
  // theirs makes it stale in turn.
  bool FindGlyph(char32_t, int32_t, Engine::FontStyle, Engine::Glyph&) override { return TellTextureRebuilt(), true; }
  int32_t Advance(char32_t, int32_t, Engine::FontStyle) override { return 0; }
  int32_t LineHeight(int32_t size) const override { return size; }
  float Baseline(int32_t) const override { return 0; }
  Vector2 SolidPoint() override { return {}; }
};

TEST_F(RichText, TextsThatPushEachOtherOutOfTheTextureGiveUp) {
  auto* font = Engine::New<CrampedFont>();
  text->SetFont(font);
  text->SetText("ab");
  Engine::Instantiate(*text, root);
  // Ten steps are granted for the contest. After them the version must stand still, which means
  // that no label looks up glyphs any more.
  world.Step(10);
  const int32_t version = font->TextureVersion();
  world.Step(3);
  EXPECT_EQ(font->TextureVersion(), version);
}

TEST_F(RichText, HostileMarkupTakesLinearTime) {
  // The limit is raised above the length of each markup, so nothing is cut off before it is laid
  // out.
  text->SetMaxChars(1 << 20);
  const auto start = std::chrono::steady_clock::now();
  const std::string longLink = "<p=" + std::string(1 << 17, 'x') + ">" + std::string(1 << 17, '\n');
  // The tags are opened again and again and are closed late or not at all. If each of the 87,000
  // openings searched on to the end of some 261,000 characters, that would be over ten thousand
  // million steps.
  for (const std::string& markup : {Repeated("<", 1 << 18), Repeated("<p=", 87'000), Repeated("<p=", 87'000) + ">",
                                    Repeated("<s=", 87'000) + ">", longLink}) {
    UIRichTextParser::Matches matches;
    UIRichTextParser::Parse(markup, matches, true);
    text->SetText(markup);
  }
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20));  // quadratic work takes minutes
}

TEST_F(RichText, RandomMarkupKeepsItsMeshAndItsLinesInStep) {
  UIRichTextMgr::Init();
  // Mostly halves of tags, which join into valid, broken and nested markup, along with characters
  // of several lengths and a byte that is not valid UTF-8.
  const char* const pieces[] = {"<",   ">",   "</",  "<e=", "<p=", "<c=", "<s=", "<u>", "</u>", "<d>", "</d>", "</p>",
                                "<b>", "<i>", "<r>", "\n",  " ",   "f0a", "12",  "-",   "好",   "😀",   "\xe4", "</c>"};
  // The fixed seed repeats the same 1500 texts in each run, so a failure can be reproduced.
  Engine::Random random(22);
  for (int round = 0; round < 1500; ++round) {
    std::string markup;
    for (int count = random.Below(0, 40); count > 0; --count) markup += pieces[random.Below(0, std::ssize(pieces))];
    text->m_Alignment = static_cast<Engine::TextAnchor>(random.Below(0, 9));
    text->m_VerticalOverflow = static_cast<Engine::VerticalOverflow>(random.Below(0, 2));
    // Sizes may be slightly negative and the limit below may be 0 or cut a tag in two; layout has
    // to bear both.
    text->Rect().SetSize({random.Between(-10.0f, 300.0f), random.Between(-10.0f, 300.0f)});
    text->SetMaxChars(random.Below(0, 120));
    text->SetText(markup);
    UIRichTextParser::Matches matches;
    UIRichTextParser::Parse(markup, matches, true);
    // The mesh and the picture nodes are brought up to date by stepping. Then each quad must have
    // its four vertices and each picture exactly one child node, with none left over from the
    // round before.
    world.Step(2);
    int32_t quads = 0, emoji = 0;
    for (const LineData& line : text->Lines())
      quads += std::ssize(line.charDatas), emoji += std::ssize(line.assetDatas);
    ASSERT_EQ(text->GetMesh().VertexCount(), quads * 4) << markup;
    ASSERT_EQ(text->GetNode().ChildCount(), emoji) << markup;
  }
  EXPECT_THAT(world.log.Texts(Engine::LogType::Exception), testing::IsEmpty());
}

using RichEmoji = PanelTest;

TEST_F(RichEmoji, TheSizeComesFromTheResourcesName) {
  int32_t emojiId = 100;
  // The size is taken from the last part of the name and its fraction is cut off, so 56x40.9 gives
  // 56 by 40. Zero sizes, a single number, three numbers, or nothing before the size or its
  // underscore all fall back to 48 by 48.
  for (const auto& [name, size] : {std::pair{"a_b_56x40.9", "56 40"},
                                   {"a_0x0", "48 48"},
                                   {"a_56", "48 48"},
                                   {"_56x40", "48 48"},
                                   {"56x40", "48 48"},
                                   {"a_1x2x3", "48 48"}}) {
    auto info = std::make_shared<ResInfo>();
    info->strName = name;
    // A picture's resource is its id plus 7000. The id is raised here, before the script receives
    // it, so each name is looked up under an id of its own.
    ResourceList::Table()->m_mapIDResInfo.Set(7000 + ++emojiId, info);
    world.SetGlobal("id", emojiId);
    EXPECT_EQ(world.Run(R"(local emoji = MavoGame.AssetData() emoji.emojiId = id
      MavoGame.UIRichTextMgr.FetchRichImgResDetail(emoji) return string.format("%d %d", emoji.width, emoji.height))"),
              size);
  }
}

TEST_F(RichEmoji, NodesShowTheirPictureAreReusedAndGoWhenNobodyWantsThem) {
  auto* text = BuildNodes("<Node name='t' layer='5' size='400 99'><MavoGame.UIRichText m_Text='&lt;e=1>'/></Node>",
                          GUIMgr::m_PanelRoot)
                   ->Get<UIRichText>();
  world.Step();  // in the same frame as their text
  // The reference turns false when the node is destroyed, which the last check relies on; a plain
  // pointer would dangle there.
  const Engine::Ref<Engine::Node> emoji = text->GetNode().Find("rtf_img_1");
  EXPECT_EQ(emoji->Rect()->Size(), Vector2(56, 40));
  StepUntil([&] { return emoji->Get<Engine::RawImage>()->GetTexture(); });
  // The clone brings the original's picture node along as a child. It must end with one, not with
  // the copied node and a new one.
  const UIRichText* copy = Engine::Instantiate(*text, GUIMgr::m_PanelRoot);
  world.Step(3);
  EXPECT_EQ(copy->GetNode().ChildCount(), 1);

  // Unused for 9 s, the node is still kept, and the new text takes the same one back. The 25 s
  // that follow do not count against it while it is shown. Only after another 21 s without a user
  // is it destroyed.
  text->SetText("");
  world.Step(36, 0.25);
  text->SetText("again <e=1>");
  world.Step(100, 0.25);
  EXPECT_EQ(emoji->Parent(), &text->GetNode());
  text->SetText("");
  world.Step(84, 0.25);
  EXPECT_FALSE(emoji);
}

}  // namespace
}  // namespace MavoGame
