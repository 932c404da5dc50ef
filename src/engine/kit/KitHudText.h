#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/kit/KitLabel.h"
#include "engine/values/Curve.h"

namespace Engine {

// Short texts that rise over a character and fade, such as damage numbers. Their labels are pooled.
class KitHudText final : public Component {
 public:
  static void Describe(TypeInfo<KitHudText>& type);
  KitHudText();

  // Appears, stands still for `stay` seconds, then rises and fades. Null while the component is disabled.
  KitLabel* Add(std::string_view text, const Colour& colour, float stay = 0);
  bool IsShowing() const { return !m_shown.empty(); }

  KitTextEffect Effect() const { return m_effect; }
  void SetEffect(KitTextEffect effect);  // also applies to the texts that are showing

  // For texts that are added from now on, as the size, the style and the colour of the effect. The curves also count
  // for those that are showing.
  Ref<Font> font;
  int32_t fontSize = 20;
  FontStyle fontStyle = FontStyle::Normal;
  Colour effectColour{0, 0, 0, 1};
  // How high a text has risen, in units, over the seconds since it began to move. It ends with the last key of the
  // longest of the three curves.
  std::shared_ptr<Curve> offsetCurve;
  // How opaque it is, from 0 to 1, over the seconds since it began to move.
  std::shared_ptr<Curve> alphaCurve;
  // Its scale, over the seconds since it appeared.
  std::shared_ptr<Curve> scaleCurve;

  void OnFrame() override;
  void OnDisabled() override;

 private:
  struct Entry {
    Ref<KitLabel> label;
    float stay, seconds = 0;  // since it appeared
  };
  KitLabel* TakeLabel();
  void Follow(const Entry& entry) const;
  float Length() const;

  KitTextEffect m_effect = KitTextEffect::None;
  std::vector<Entry> m_shown;
  std::vector<Ref<KitLabel>> m_unused;
};

}  // namespace Engine
