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
// What was written is the raw text; GetText and Units give the processed one (TextProcessing.h), which is what the platform
// lays out. It is cached by the raw text alone, so switches, font size and colour are set before the text.
//
// In unit-word mode, for languages that write no blanks between words, lines break at any character and a best-fit text
// shrinks in even steps.
class MVUIImgText : public Engine::Text {
 public:
  static constexpr char16_t NON_BREAKING_SPACE = u'\u00A0';
  static constexpr float IMG_SCALE = Widgets::kEmojiScale;
  static inline int32_t MinTextValidSize = 10;  // no text shrinks below this
  static inline bool UseUnitWord = false;       // the mode of the texts that are created from now on

  static void Describe(Engine::TypeInfo<MVUIImgText>& type);
  MVUIImgText();

  std::string fontName;
  Engine::Ref<MVUITextTexture> renderImage;
  Engine::Ref<AtlasIndexAsset> imgAsset;
  bool EnableEmoji = false;
  bool EnableUnderLine = true;
  bool Ellipsis = false;
  bool FullUnderLine = false;  // <u> tags then stay in the text
  bool AutoShrink = false;     // chosen when the text is created

  const std::u16string& Units() override;
  std::string RawText() const;
  // Of the text as it stands now.
  const std::vector<UnderLineInfo>& UnderlineRuns();
  const std::vector<TextImgInfo>& Emoji();

  // The mode that the text was created in goes on.
  void SetUseUnitWord(bool useUnitWord) { m_useUnitWord = useUnitWord; }
  bool GetUseUnitWord() const { return m_useUnitWord; }
  // Raises the smallest best-fit size to the largest size at which the text fits.
  void UpdateAutoShrink();
  // Emoji are markup themselves, so a text that shows them keeps it.
  void ShowTagsAsText() override;

  // Listeners hear of each change of the text or its look, but not of those that they make themselves.
  void RegisterVertexChangedCallback(Engine::Callback<void()> action) { m_onVertexChanged.Add(std::move(action)); }
  void UnRegisterVertexChangedCallback(const Engine::Callback<void()>& action) { m_onVertexChanged.Remove(action); }

  // Screen points are seen through the UI camera. The generator's own hit tests are those of LaidOut().
  std::optional<std::string> GetUnderlineStringAtScreenPos(float x, float y);
  int32_t GetCharIndexAtScreenPos(float x, float y);
  int32_t GetCharacterIndexAtLocalPos(float x, float y) { return UnitAt({x, y}); }
  int32_t GetUnclampedCharacterLineFromPosition(float x, float y, const Engine::TextGenerator& generator) const;
  int32_t DetermineCharacterLine(int32_t charIndex, const Engine::TextGenerator& generator) const;
  static int32_t GetLineEndPosition(const Engine::TextGenerator& generator, int32_t line);

  // Replaces the emoji of any text. The two maps lead from each unit of the raw and of the result to its entry in the list.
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
  bool HasUnderlines() const { return EnableUnderLine && !m_showsTags; }
  bool FitsAt(int32_t fontSize);
  int32_t FindFittingSize();

  std::u16string m_lastProcessRawText;
  Widgets::ProcessedText m_processed;
  Engine::Listeners<> m_onVertexChanged;
  std::unique_ptr<Shrink> m_shrink;
  ChangeHandler m_changeHandler = ChangeHandler::None;
  bool m_showsTags = false;
  bool m_useUnitWord;
  bool m_updatingText = false;
};
