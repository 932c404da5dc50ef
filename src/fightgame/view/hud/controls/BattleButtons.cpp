// The part of BattleControls that changes how its buttons look: icons, rings, counters and pop-ins.

#include "assets/resources/ResMgr.h"
#include "core/scene/TemplateParts.h"
#include "engine/canvas/Image.h"
#include "engine/controls/Slider.h"
#include "engine/motion/Tweens.h"
#include "engine/text/Text.h"
#include "engine/values/EnumInfo.h"
#include "fightgame/view/hud/HudParts.h"
#include "fightgame/view/hud/controls/BattleControls.h"

namespace MavoGame {
namespace {

constexpr float kPressedButtonScale = 0.8f, kDisabledButtonAlpha = 0.6f;

Engine::Node* ChildOfButton(const UIDragListener* button, std::string_view path) {
  return FindPart(Hud::NodeOf(button), path);
}

Engine::Text* HintOfButton(const UIDragListener* button) {
  return Hud::ComponentOf<Engine::Text>(ChildOfButton(button, "ImageTips/TextTips"));
}

// The button's children must bear the names of the enum's members. The child whose member has the
// number of `shown` is switched on and those of the other members off; children with other names
// keep their state.
template <class Icon>
void ShowOnlyIcon(const UIDragListener* button, Icon shown) {
  for (const Engine::EnumMember& icon : Engine::EnumOf<Icon>().Members()) {
    SetActiveSelf(ChildOfButton(button, icon.name), icon.number == static_cast<int64_t>(shown));
  }
}

void SetGraphicAlpha(Engine::Graphic& graphic, float alpha) {
  Engine::Colour colour = graphic.GetColour();
  colour.a = alpha;
  graphic.SetColour(colour);
}

void DimButton(const UIDragListener* button, bool isEnabled) {
  if (!button) return;
  // The alpha is overwritten, not multiplied: an image that the template draws at 0.3 becomes
  // opaque once its button is enabled.
  for (Engine::Image* image : button->GetNode().GetAllBelow<Engine::Image>(true)) {
    SetGraphicAlpha(*image, isEnabled ? 1 : kDisabledButtonAlpha);
  }
}

// A button may have two tweens running, the scaling of its node by ShowBtn and the fade of its
// hint by ShowTextInteraction, and each is killed by its own target.
void StopTweensOfButton(const UIDragListener* button) {
  if (button) Engine::Tweens::Kill(&button->GetNode());
  if (Engine::Text* hint = HintOfButton(button)) Engine::Tweens::Kill(hint);
}

void ShowDurability(Engine::Node* button, int32_t num, int32_t maxDurability) {
  Hud::SetBar(Hud::ComponentOf<Engine::Slider>(FindPart(button, "Slider")), Hud::Fraction(num, maxDurability));
}

void LoadButtonIcon(Engine::Node* holder, std::string_view iconName) {
  // An empty name is skipped, so the holder keeps the icon it has.
  if (holder && !iconName.empty()) ResMgr::LoadUGUIIcon(iconName, holder);
}

}  // namespace

void BattleControls::InitLDoEOperation() {
  SetShootIcon(PanelBattleWeapon::Punch);
  SetOperationIcon(PanelbattleOperation::Interact);
  SetBtnShootEnable(false);
  SetBtnOperationEnable(false);
  SetMoveModeIcon(true);
}

void BattleControls::SetShootIcon(PanelBattleWeapon weapon) {
  for (const UIDragListener* button : ShootButtons()) ShowOnlyIcon(button, weapon);
}

void BattleControls::SetOperationIcon(PanelbattleOperation operation) {
  for (const UIDragListener* button : OperationButtons()) ShowOnlyIcon(button, operation);
}

void BattleControls::SetMoveModeIcon(bool stand) {
  SetActiveSelf(m_BtnMoveModeStand, stand);
  SetActiveSelf(m_BtnMoveModeSquat, !stand);
}

void BattleControls::ShowPressed(Twins buttons, bool isPress) {
  for (const UIDragListener* button : buttons) Hud::SetScale(Hud::NodeOf(button), isPress ? kPressedButtonScale : 1);
}

void BattleControls::SetBtnShootEnable(bool enable) {
  for (const UIDragListener* button : ShootButtons()) SetActiveSelf(ChildOfButton(button, "circle"), enable);
}

void BattleControls::SetBtnOperationEnable(bool enable) {
  // The circle is switched on m_BtnOperation alone, whereas the dimming goes through
  // OperationButtons. The explore button has its own effect node and pop-in as well.
  SetActiveSelf(ChildOfButton(m_BtnOperation, "circle"), enable);
  for (const UIDragListener* button : OperationButtons()) DimButton(button, enable);
  if (m_BtnInteractionExplore) EnableExploreInteraction(m_BtnInteractionExplore->GetNode(), enable);
}

// Clears the earlier pop-in before starting another: a running tween would overwrite the scale set
// here, and a waiting call would fire too early. Two quick calls with true leave one pair of
// waiting calls, timed from the second.
void BattleControls::EnableExploreInteraction(Node& button, bool enable) {
  SetActiveSelf(button.Find("eff_ui_jinenghuanrao"), enable);
  StopTweensOfButton(m_BtnInteractionExplore);
  CancelCalls("ShowBtnInteraction");
  CancelCalls("ShowTextInteraction");
  SetActiveSelf(button.Find("ImageTips/TextTips"), enable);
  if (!enable) return Hud::SetScale(button.Find("ImageTips"), 1);
  // ShowBtn names just the end scale, so the button has to be set to zero here to grow into view.
  Hud::SetScale(&button, 0);
  // Waiting calls are known by their method's name, so these strings must match those given to
  // CancelCalls above and in StopShow.
  CallLater("ShowBtnInteraction", PopInSettings().BtnInteractionAnimDelay);
  CallLater("ShowTextInteraction", PopInSettings().TextInteractionAnimDelay);
}

const ConfigUIPanelBattleConfig& BattleControls::PopInSettings() {
  return *GetNode().GetOrAdd<ConfigUIPanelBattleConfig>();
}

void BattleControls::ShowBtn(Node& trans) {
  const ConfigUIPanelBattleConfig& settings = PopInSettings();
  Engine::Tweens::ScaleTo(&trans, Engine::Vector3::One, settings.BtnInteractionAnimTime)
      ->SetEase(settings.BtnInteractionEase);
}

void BattleControls::ShowBtnInteraction() {
  if (m_BtnInteractionExplore) ShowBtn(m_BtnInteractionExplore->GetNode());
}

void BattleControls::ShowBtnShoot() {
  if (m_BtnShootExplore) ShowBtn(m_BtnShootExplore->GetNode());
}

void BattleControls::ShowTextInteraction() {
  Engine::Text* hint = HintOfButton(m_BtnInteractionExplore);
  if (!hint) return;
  const ConfigUIPanelBattleConfig& settings = PopInSettings();
  // The start alpha is set at once, so the hint does not stand at its old alpha until the tween's
  // first step.
  SetGraphicAlpha(*hint, settings.TextInteractionStartAlpha);
  // A counting tween changes a number and not an object, so SetTarget ties it to the hint; without
  // that, StopTweensOfButton could not find it.
  Engine::Tweens::Count(settings.TextInteractionStartAlpha, settings.TextInteractionEndAlpha,
                        settings.TextInteractionAnimTime,
                        {hint, [hint](float alpha) { SetGraphicAlpha(*hint, alpha); }})
      ->SetEase(settings.TextInteractionEase)
      ->SetTarget(hint);
}

// Cancels the waiting calls as well as the running tweens, since a call left waiting would start a
// new tween later.
void BattleControls::StopShow() {
  for (const char* popIn : {"ShowBtnInteraction", "ShowBtnShoot", "ShowTextInteraction"}) CancelCalls(popIn);
  StopTweensOfButton(m_BtnInteractionExplore);
  StopTweensOfButton(m_BtnShootExplore);
}

// The keys have gaps. A type without an entry, such as 2, matches no row in SetWeapon, which then
// hides all three icons.
Engine::Dictionary<int32_t, std::string> BattleControls::TYPE_2_TRANS_NAME() {
  return {{0, "Punch"}, {1, "Cleaver"}, {4, "Gun"}};
}

void BattleControls::SetWeapon(const std::optional<std::string>& icon_name, int32_t num, int32_t maxDurability) {
  // The name is kept because RefreshWeaponIcon loads the icon again from it, for example when
  // SetDynamicActive shows the controls.
  _weaponIconName = icon_name.value_or("");
  for (const UIDragListener* button : ShootButtons()) {
    if (button) _SetWeapon(button->GetNode(), icon_name, num, maxDurability);
  }
}

// A weapon with an icon name is drawn on the child "Gun", whatever its kind. Without a name
// "Punch" is shown, and the durability bar is left as it was.
void BattleControls::_SetWeapon(Node& transform, const std::optional<std::string>& icon_name, int32_t num,
                                int32_t maxDurability) {
  const bool isArmed = icon_name && !icon_name->empty();
  SetActiveSelf(transform.Find("Punch"), !isArmed);
  SetActiveSelf(transform.Find("Gun"), isArmed);
  if (!isArmed) return;
  LoadButtonIcon(transform.Find("Gun"), *icon_name);
  ShowDurability(&transform, num, maxDurability);
}

void BattleControls::SetWeapon(int32_t weaponType, int32_t num, int32_t maxDurability) {
  for (const auto& [type, name] : TYPE_2_TRANS_NAME()) {
    for (const UIDragListener* button : ShootButtons())
      Hud::ShowByScale(ChildOfButton(button, name), type == weaponType);
  }
  ShowDurability(Hud::NodeOf(m_BtnShoot), num, maxDurability);
}

void BattleControls::RefreshWeaponIcon() {
  for (const UIDragListener* button : ShootButtons()) {
    if (button) _RefreshWeaponIcon(button->GetNode());
  }
}

void BattleControls::_RefreshWeaponIcon(Node& transform) {
  LoadButtonIcon(transform.Find("Gun"), _weaponIconName);
}

void BattleControls::SetBtnPocketActive(bool active) {
  Hud::ShowByScale(Hud::NodeOf(m_BtnPocket), active);
}

void BattleControls::SetPocketItem(std::string_view icon_name, int32_t num, bool isWeapon) {
  Node* count = ChildOfButton(m_BtnPocket, "itemNum");
  SetActiveSelf(count, !isWeapon);
  if (!isWeapon) SetPartText(count, std::to_string(num));
  LoadButtonIcon(ChildOfButton(m_BtnPocket, "icon"), icon_name);
}

void BattleControls::SetBulletNum(int32_t curBulletNum, int32_t /*maxBulletNum*/) {
  // One label sits on the shooting stick and the other on the shoot button. ShowAimMode swaps
  // those two, so both numbers are kept up to date.
  for (const auto& label : {m_BulletNum1, m_BulletNum2}) Hud::SetText(label, std::to_string(curBulletNum));
}

void BattleControls::SetAccelerateValue(int32_t value) {
  Hud::SetText(AccelerateText, "x" + std::to_string(value));
}

void BattleControls::ShowAccelerateBtn(bool isShow) {
  SetActiveSelf(AccelerateBtn, isShow);
}

}  // namespace MavoGame
