#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/text/Text.h"
#include "ui/widgets/text/TextProcessing.h"

class AtlasIndexAsset;
class MVUITextTexture;

// The label of every screen: a text with emoji, <u>underlined</u> runs and an ellipsis where it is cut.
//
// What was written is the raw text; GetText and Units give the processed one (TextProcessing.h), which is what the
// platform lays out. It is cached by the raw text alone, so switches, font size and colour are set before the text.
//
// In unit-word mode, for languages that write no blanks between words, lines break at any character and a best-fit text
// shrinks in even steps.
class MVUIImgText : public Engine::Text {
 public:
  static constexpr char16_t NON_BREAKING_SPACE = u'\u00A0';
  static constexpr float IMG_SCALE = Widgets::kEmojiScale;
  // Texts that fit themselves into their rectangle don't shrink below this font size.
  static inline int32_t MinTextValidSize = 10;
  // Texts break their lines at any character, and not only at blanks. Those that are there follow at their next change.
  static inline bool UseUnitWord = false;

  static void Describe(Engine::TypeInfo<MVUIImgText>& type);
  MVUIImgText();

  // The name of the font in the window's description. Only kept: `font` is what the text is drawn with.
  std::string fontName;
  // Draws the emoji.
  Engine::Ref<MVUITextTexture> renderImage;
  // The emoji that the text knows.
  Engine::Ref<AtlasIndexAsset> imgAsset;
  // The text shows the emoji of `imgAsset`, which `renderImage` draws. Set all three before the text.
  bool EnableEmoji = false;
  // "<u>Town</u>" is underlined, and MVUINew.GetUnderLineString tells a tap on it.
  bool EnableUnderLine = true;
  // A text that is cut ends with "...".
  bool Ellipsis = false;
  // The whole text is underlined; <u> tags then stay in it.
  bool FullUnderLine = false;
  bool AutoShrink = false;  // chosen when the text is created

  const std::u16string& Units() override;
  // The text as it was written, with its markup; in unit-word mode its blanks are non-breaking ones. `text` is what is
  // laid out.
  std::string RawText() const;
  // Of the text as it stands now.
  const std::vector<UnderLineInfo>& UnderlineRuns();
  const std::vector<TextImgInfo>& Emoji();

  // Only for GetUseUnitWord, until `UseUnitWord` changes.
  void SetUseUnitWord(bool useUnitWord) { m_useUnitWord = useUnitWord; }
  bool GetUseUnitWord() const { return m_useUnitWord; }
  // Raises the smallest best-fit size to the largest size at which the text fits.
  void UpdateAutoShrink();
  bool SplitsWords() const override { return m_changeHandler == ChangeHandler::UnitWord; }
  std::u16string FormOfTyped(std::u16string_view text) override;
  int32_t PictureSize() const override;

  // Calls the function after each change of the text or its look, but not for changes that it makes itself.
  void RegisterVertexChangedCallback(Engine::Callback<void()> action) { m_onVertexChanged.Add(std::move(action)); }
  // Removes a function that RegisterVertexChangedCallback was given.
  void UnRegisterVertexChangedCallback(const Engine::Callback<void()>& action) { m_onVertexChanged.Remove(action); }

  // The underlined words at a point of the screen, in pixels, or nil.
  std::optional<std::string> GetUnderlineStringAtScreenPos(float x, float y);
  // The index (from 0) of the character at a point of the screen, in pixels.
  int32_t GetCharIndexAtScreenPos(float x, float y);
  // The index (from 0) of the character at a point in the text's own space.
  int32_t GetCharacterIndexAtLocalPos(float x, float y) { return UnitAt({x, y}); }
  int32_t GetUnclampedCharacterLineFromPosition(float x, float y, const Engine::TextGenerator& generator) const;
  int32_t DetermineCharacterLine(int32_t charIndex, const Engine::TextGenerator& generator) const;
  static int32_t GetLineEndPosition(const Engine::TextGenerator& generator, int32_t line);

  // Replaces the emoji of any text. The two maps lead from each unit of the raw and of the result to its entry in the
  // list.
  std::u16string GetProcessText_Quad(std::u16string_view text, std::vector<int32_t>& text2Unit,
                                     std::vector<int32_t>& render2Unit, std::vector<ImgTextUnit>& textUnitList);

  // Gives a text that shows emoji its layer, unless it has one.
  void CreateRenderImage();

  // "a😀" gives "61 1F600". `preserve` is "ascii" or "latin1" for those characters to stay as they are.
  static std::string ConvertCharStr2Unicode(std::u16string_view text, std::string_view preserve = {}, bool pad = false);
  static std::string Dec2hex(int32_t number);

  // A hidden text notifies nobody. Whoever measures it lets it catch up first.
  void CatchUpWhileHidden();

  void MarkGeometry() override;
  void OnCreated() override { ChooseMode(); }

 protected:
  void BuildMesh(Engine::MeshBuilder& builder) override;

 private:
  enum class ChangeHandler : uint8_t { None, Plain, UnitWord };

  // The last auto-shrink, from which the next one starts.
  struct Shrink {
    Engine::TextGenerator generator;
    std::u16string text;
    Engine::Vector2 size;
    int32_t fontSize = -1;
  };

  void ChooseMode();
  void FollowChange();
  bool HasUnderlines() const { return EnableUnderLine && (HasMarkup() || FullUnderLine); }
  Widgets::ProcessedText Process(std::u16string_view raw) const;
  bool FitsAt(int32_t fontSize);
  int32_t FindFittingSize();

  std::u16string m_lastProcessRawText;
  std::u16string m_withBlanks;  // the last text whose blanks became non-breaking ones
  Widgets::ProcessedText m_processed;
  Engine::Listeners<> m_onVertexChanged;
  std::unique_ptr<Shrink> m_shrink;
  ChangeHandler m_changeHandler = ChangeHandler::None;
  bool m_isProcessedPlain = false;
  bool m_useUnitWord;
  bool m_updatingText = false;
};
