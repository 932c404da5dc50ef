#pragma once

#include "engine/text/Font.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/status/MVUIStatusTrans.h"

// The defaults are the look of a label without a style.
struct MVUIStatusDataText : MVUIStatusData {
  // The id of the text in the table that MVUINew.SetDocLabelData has set.
  int32_t textId = 0;
  // Only kept: a running game shows texts by id.
  std::string text;
  // The font's name, as MVUIManager.LoadFont takes it.
  std::string fontName = "rodinui";
  // In units.
  int32_t fontSize = 20;
  Engine::Colour color{1, 1, 1};
  Engine::FontStyle fontStyle = Engine::FontStyle::Normal;
  // Whether the glyphs are coloured by `gradientColor`, from top to bottom.
  bool gradient = false;
  // From top to bottom.
  std::vector<Engine::Colour> gradientColor;
  // Whether the text has a shadow, and which.
  bool shadow = false;
  // In units, to the right and up.
  Engine::Vector2 shadowOffset;
  Engine::Colour shadowColor;
  // Whether the text has an outline, and which.
  bool outline = false;
  Engine::Vector2 outlineOffset;
  Engine::Colour outlineColor;

  static void Describe(Engine::TypeInfo<MVUIStatusDataText>& type);
};

// The statuses of a label, which may differ in their text id and their font style too. Literal texts are only kept: a
// running game shows texts by id.
class MVUIStatusText final : public MVUIStatusTrans {
 public:
  static void Describe(Engine::TypeInfo<MVUIStatusText>& type);

  // The first says whether a switch of the status writes the id of the text; without the mask it stays as it is. The
  // second is only kept, as the literal texts are.
  bool maskTextId = false, maskText = false;
  // Whether a switch of the status writes that property of the text; without its mask it stays as it is.
  bool maskFont = false, maskFontSize = false, maskColor = false, maskFontStyle = false;
  // Whether a switch of the status writes that property of the text; without its mask it stays as it is.
  bool maskGradient = false, maskShadow = false, maskOutline = false;

  void SetTextId(std::string_view statusKey, int32_t id);  // of all names that share its record
  // Two entries for each status in which the text can be seen: its first name, and all its names joined by commas.
  void GetStatusNameList4DocId(std::vector<std::string>& names);
  // The first name of the present status; nil while the text is hidden by it.
  std::optional<std::string> GetCurStatusMainName();

 private:
  MVUIStatusDataText* Record(int32_t index) override { return RecordIn(m_textStatuses, index); }
  int32_t GetNewStatus(int32_t original) override { return AppendTo(m_textStatuses, original); }
  void ParseRecord(MVUIStatusData& status, pugi::xml_node node, const MVUIStatusData* defaultStatus) override;
  void Apply(const MVUIStatusData& status) override;
  std::vector<std::string> NamesIfSeen(int32_t record);

  std::vector<MVUIStatusDataText> m_textStatuses;
  Widgets::MissingPart m_missing;
};
