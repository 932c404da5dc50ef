#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "engine/kit/KitLabel.h"
#include "engine/values/Callback.h"

namespace Engine {
class Curve;
class Graphic;
class Template;
class Text;
}  // namespace Engine
class MVUIGradient;

// The numbers and words that float over a character of the card battle. Each entry rises, fades and scales by three
// curves, on the unscaled clock times the HUD's own time scale. Numbers of one sign that arrive within a second are
// added up in one entry. Entries are pooled, and a reused one keeps its colours.
class HUDTextRpgBattle final : public Engine::Component {
 public:
  enum class DocBattleLabelTargetType : int32_t { playerTop = 1, playerBottom, EnemyTop, EnemyBottom };

  struct Entry {
    Engine::Callback<void()> delete_callback;
    float time = 0;    // the game time at which it was shown
    float stay = 0;    // seconds before its curves start
    float elapse = 0;  // HUD time since it was shown
    float val = 0;     // 0 for what is no number
    Engine::Vector3 initPos;
    Engine::Ref<Engine::Text> label;
    Engine::Ref<MVUIGradient> gradient;

    float movementStart() const { return time + stay; }
  };

  static void Describe(Engine::TypeInfo<HUDTextRpgBattle>& type);
  HUDTextRpgBattle();

  // For all HUDs. Init begins a battle: they move, at the engine's time scale.
  static void Init();
  static void SetHudTimeScale(float scale);
  static void SetHudNeedStop(bool need_stop);
  static Engine::Colour DocBattleLabelTarget(DocBattleLabelTargetType type);

  Engine::Ref<Engine::Template> entryTemplate;  // without one an entry is an empty node
  // Of the entries that are made from now on, as the size and the style.
  Engine::Ref<Engine::Font> trueTypeFont;
  int32_t fontSize = 20;
  Engine::FontStyle fontStyle = Engine::FontStyle::Normal;
  // The colours of the text, from its top to its bottom.
  Engine::Colour gradientTop{1, 1, 1, 1}, gradienBottom{0.7f, 0.7f, 0.7f, 1};
  Engine::Colour effectColor{0, 0, 0, 1};  // of the outline
  float duration = 3;                      // after the stay time
  // Over the seconds since an entry began to move: its height, its opacity and its size.
  std::shared_ptr<Engine::Curve> offsetCurve, alphaCurve, scaleCurve;
  // The entries move to the side instead of up.
  bool is_horizontal = false;

  // Only older templates have these. A `font` that stands for a font file becomes the trueTypeFont.
  Engine::Ref<Engine::KitFont> font, bitmapFont;
  // Only older templates have this.
  bool applyGradient = false;
  // Only older templates have this.
  Engine::KitTextEffect effect = Engine::KitTextEffect::None;
  // Only older templates have this.
  Engine::Vector2 effectDistance{1, 1};

  // Shows a number, or any other value as its text. `transChange` places the entry, and `delete_callback` hears of its
  // end; neither is called for a 0, or for a number that joins an earlier entry. `is_in_dictionary` 1 takes the colours
  // of the side that `is_left` names, 2 those of the other side. The icon and the colour are not used. Throws
  // ArgumentError for a null value and for a layer outside 1 to 3.
  void Add(std::string_view icon, const Engine::Value& obj, const Engine::Colour& c, float stayDuration,
           int32_t hudLayer, const Engine::Callback<void(Engine::Node*)>& transChange, bool is_left,
           Engine::Callback<void()> delete_callback, int32_t is_in_dictionary);
  bool isVisible() const { return !m_list.empty(); }

  Engine::Font* ambigiousFont() const;
  void SetAmbigiousFont(Engine::Object* value);  // a font of either kind; anything else changes nothing

  static int32_t Comparison(const Entry& a, const Entry& b);
  static void GraphicAlpha(Engine::Graphic& graphic, float alpha);

  void OnEnabled() override;
  void OnFrame() override;
  void OnDisabled() override;

 private:
  using EntryHandle = std::shared_ptr<Entry>;

  bool Merge(float number);
  EntryHandle TakeEntry();
  EntryHandle MakeEntry();
  bool Move(Entry& entry, float seconds) const;
  void Remove(const EntryHandle& entry);

  std::vector<EntryHandle> m_list;  // on screen, by the start of their movement
  std::vector<EntryHandle> m_unused;
  int32_t m_counter = 0;
};
