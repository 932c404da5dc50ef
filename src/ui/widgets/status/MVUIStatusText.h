#pragma once

#include "engine/text/Font.h"
#include "ui/widgets/MissingPart.h"
#include "ui/widgets/status/MVUIStatusTrans.h"

// The defaults are the look of a label without a style.
struct MVUIStatusDataText : MVUIStatusData {
  int32_t textId = 0;
  std::string text;
  std::string fontName = "rodinui";
  int32_t fontSize = 20;
  Engine::Colour color{1, 1, 1};
  Engine::FontStyle fontStyle = Engine::FontStyle::Normal;
  bool gradient = false;
  std::vector<Engine::Colour> gradientColor;
  bool shadow = false;
  Engine::Vector2 shadowOffset;
  Engine::Colour shadowColor;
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

  bool maskTextId = false, maskText = false;
  bool maskFont = false, maskFontSize = false, maskColor = false, maskFontStyle = false;
  bool maskGradient = false, maskShadow = false, maskOutline = false;

  void SetTextId(std::string_view statusKey, int32_t id);  // of all names that share its record
  // Two entries for each record that can be seen: its first name, and all its names joined by commas.
  void GetStatusNameList4DocId(std::vector<std::string>& names);
  // The first name of the current record; none while that cannot be seen.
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
