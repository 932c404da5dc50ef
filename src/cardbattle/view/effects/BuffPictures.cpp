/*
 * Shows buffs on units as pictures: effects, countdown bars, packages that fly to friends, and a
 * changed look. A picture takes what it needs in its constructor and gives it back in End.
 * BuffPictures owns the running ones and finds them again by the handle that Show returned. Units,
 * views and effects can be absent or vanish while a buff runs, so the pictures hold references to
 * them and test these before use.
 */
#include "cardbattle/view/effects/BuffPictures.h"

#include <algorithm>
#include <utility>

#include "cardbattle/buffs/core/BSMBuffUtil.h"
#include "cardbattle/sim/BSMBuffBase.h"
#include "cardbattle/sim/core/LogicBattleUtil.h"
#include "cardbattle/view/OwnedTweens.h"
#include "cardbattle/view/WatchedBattle.h"
#include "cardbattle/view/effects/CardBattleEntity.h"
#include "cardbattle/view/effects/EffectComponents.h"
#include "cardbattle/view/effects/HeldEffect.h"
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "cardbattle/view/unit/RPGBattleCharacter.h"
#include "cardbattle/view/unit/UnitBars.h"
#include "engine/motion/Tweens.h"
#include "engine/values/Format.h"
#include "ui/widgets/older/MVItemPool.h"

namespace CardView {
namespace {

using Placer = RPGBattleAttackDisplayerMgr;

HeldEffect PlayBuffEffect(const BSMBuffBase& buff, std::string_view key, bool ignoreCloseEffect = false) {
  // The info returned here lives until the end of the statement, so the raw pointer holds for the
  // whole call.
  return Placer::PlayEffectOnCharacter(NodeOf(buff.target_card), BSMBuffUtil::GetBuffEffectInfoByBuff(&buff, key).get(),
                                       {.ignore_close_effect = ignoreCloseEffect});
}

// Counts evenly from 1 to 0 over the duration of the buff, which is given in frames. Halfway
// through, the step receives 0.5.
Engine::TweenHandle RunDown(const BSMBuffBase& buff, Engine::Setter<float> step) {
  const float seconds = LogicBattleUtil::FrameToTime(buff.duration).AsFloat();
  return Engine::Tweens::Count(1, 0, seconds, std::move(step))->SetEase(Engine::Ease::Linear);
}

// A line from the sheltered unit to the holder, with an effect at either end.
class ShelterLinkPicture final : public ShownPicture {
 public:
  ShelterLinkPicture(const BSMBuffBase& buff, const LogicCharacter* sheltered) {
    const std::vector<Ref<Node>> ends = {NodeOf(sheltered), NodeOf(buff.target_card)};
    // A line needs both ends. Without one of them no effect is played, and End has nothing to
    // return.
    if (!ends[0] || !ends[1]) return;
    m_effects.push_back(PlayBuffEffect(buff, ""));
    // The ends are captured by value, because the effect may finish loading after this constructor
    // has returned.
    m_effects[0].WhenLoaded([ends](CardBattleEntity& link) {
      link.GetObject()->GetOrAdd<LineRendererPositionUpdate>()->SetPositionTransList(ends);
    });
    for (const Ref<Node>& end : ends) {
      m_effects.push_back(PlayBuffEffect(buff, "extra"));
      m_effects.back().WhenLoaded([end](CardBattleEntity& effect) {
        // Both end effects are played on the holder, so each is moved below its own end here.
        // Position 0 then places it exactly there.
        effect.SetParent(end, false);
        effect.SetLocalPos({});
      });
    }
  }

  void End(bool) override {
    for (const HeldEffect& effect : m_effects) effect.Return();
  }

 private:
  std::vector<HeldEffect> m_effects;
};

class TotemPicture final : public ShownPicture {
 public:
  explicit TotemPicture(const BSMBuffBase& buff) : m_totem(PlayBuffEffect(buff, "extra")) {
    MVItemPool* pool = BarPool();
    // Without a status bar pool, as in an on-hook battle, the totem appears without a countdown.
    if (!pool) return;
    m_bar = pool->GetItem("independent_root");
    SetActiveSelf(m_bar, false);  // until there is a totem to place it at
    m_tween.Add(RunDown(buff, [this](float left) { ShowTime(left); }));
  }

  void End(bool) override {
    m_totem.Return();
    // The countdown stops before the bar is hidden, since ShowTime would switch the bar on again.
    m_tween.Kill();
    SetActiveSelf(m_bar, false);
    // The pool is asked for again because the manager may be gone by now. In that case the bar is
    // just hidden.
    if (m_bar && BarPool()) BarPool()->AddItem(m_bar);
  }

 private:
  static MVItemPool* BarPool() {
    RPGBattleManager* manager = RPGBattleManager::Instance();
    return manager && !IsOnHook() ? manager->screen.StatusBarPool() : nullptr;
  }

  void ShowTime(float left) {
    SetFill(FindPart(m_bar, "independent_progress_bar"), left);
    // The totem may load later than the countdown starts, so each step looks for the mount point
    // until it is found once. Until then the bar is filled but stays hidden.
    if (!m_mountPoint && m_totem.GetNode()) m_mountPoint = &Placer::FindMountPoint(*m_totem.GetNode(), "m_time_bar");
    if (!m_mountPoint || !m_bar) return;
    m_bar->SetActive(true);
    UnitBars::SetBarPosition(*m_bar, m_mountPoint->Position());
  }

  HeldEffect m_totem;
  Ref<Node> m_bar, m_mountPoint;
  // As the last member it is destroyed first, so its callback cannot reach the bar or the totem
  // after they are gone.
  OwnedTweens m_tween;
};

class ImmunityBarPicture final : public ShownPicture {
 public:
  explicit ImmunityBarPicture(const BSMBuffBase& buff) : m_holder(ViewOf(buff.target_card)) {
    if (!m_holder) return;
    m_holder->bars.CoroutineDelayShowShieldBar(EnumShieldType::Independent);
    // The callback holds its own reference to the view and tests it at each step, because the
    // unit's view can vanish before the buff ends.
    m_tween.Add(RunDown(buff, [holder = m_holder](float left) {
      if (holder) holder->bars.UpdateIndependentBar(left);
    }));
  }

  void End(bool) override {
    // The countdown must stop first, so that it does not update a bar that is being hidden.
    m_tween.Kill();
    if (m_holder) m_holder->bars.CoroutineDelayHideShieldBar(EnumShieldType::Independent);
  }

 private:
  Ref<RPGBattleCharacter> m_holder;
  OwnedTweens m_tween;
};

// Plays no effect but changes the look of the holder's view. It is the one picture here whose
// ending depends on atOnce.
class CloakPicture final : public ShownPicture {
 public:
  explicit CloakPicture(const BSMBuffBase& buff) : m_holder(ViewOf(buff.target_card)) {
    if (m_holder) m_holder->looks.SetCloak(true, false);
  }

  void End(bool atOnce) override {
    if (m_holder) m_holder->looks.SetCloak(false, atOnce);
  }

 private:
  Ref<RPGBattleCharacter> m_holder;
};

// Packages that the holder carries and throws to friends, on whom "cure" plays when one arrives.
class PackagesPicture : public ShownPicture {
 public:
  void End(bool) override {
    // The flights stop before the packages are returned, so no step moves a package that has
    // already been given back.
    m_flights.Kill();
    for (const HeldEffect& package : m_flying) package.Return();
    m_carried.Return();
  }

 protected:
  PackagesPicture(const BSMBuffBase& buff, std::string_view carriedKey, std::string_view flyingKey)
      : m_carried(PlayBuffEffect(buff, carriedKey, true)),
        m_holder(NodeOf(buff.target_card)),
        m_flyingInfo(BSMBuffUtil::GetBuffEffectInfoByBuff(&buff, flyingKey)),
        m_cureInfo(BSMBuffUtil::GetBuffEffectInfoByBuff(&buff, "cure")) {}

  void Throw(Node* from, const LogicCharacter& receiver) {
    const Ref<RPGBattleCharacter> view = ViewOf(&receiver);
    // Without a view to fly to, a place to start from or a flying effect the throw is dropped, and
    // "cure" does not play either.
    if (!view || !from || !m_flyingInfo) return;
    const HeldEffect package = Placer::PlayEffectOnCharacter(from, m_flyingInfo.get());
    // Handles whose effect is gone are dropped at each throw, so the list does not grow with the
    // length of the battle.
    std::erase_if(m_flying, [](const HeldEffect& flown) { return !flown; });
    m_flying.push_back(package);
    // If the package could not be played, the flight still runs from this position without moving
    // anything, and "cure" plays after the usual time.
    const Vector3 start = package ? package.Get()->GetPos() : from->Position();
    const auto move = [package](Vector3 position) {
      if (package) package.Get()->SetPos(position);
    };
    // The target is the receiver's chest at the moment of the throw. A receiver who moves on is
    // not followed, and the flight lasts as long as the effect's own duration.
    m_flights.Add(Engine::Tweens::To<Vector3>([start] { return start; }, move, view->ChestTrans().Position(),
                                              m_flyingInfo->FixDuration().AsFloat())
                      ->OnComplete([view, cure = m_cureInfo] {
                        // The receiver's view may have vanished during the flight.
                        if (view) Placer::PlayEffectOnCharacter(&view->GetNode(), cure.get());
                      }));
  }

  HeldEffect m_carried;
  Ref<Node> m_holder;

 private:
  EffectInfo m_flyingInfo, m_cureInfo;
  std::vector<HeldEffect> m_flying;
  OwnedTweens m_flights;
};

// Three places in one effect, of which the first ones are filled.
class MedicalPackagesPicture final : public PackagesPicture {
 public:
  explicit MedicalPackagesPicture(const BSMBuffBase& buff) : PackagesPicture(buff, "", "pkg") {}

  void SetNumber(int32_t number) override {
    m_number = number;
    // The number is captured, so an effect that loads later still gets it. With 2, places 1 and 2
    // are shown and place 3 is hidden.
    m_carried.WhenLoaded([number](CardBattleEntity& effect) {
      for (int32_t place = 1; place <= kPlaces; ++place) {
        SetActiveSelf(effect.GetObject()->Find(PathOf(place) + "yinji_01_t"), place <= number);
      }
    });
  }

  void ThrowPackage(const LogicCharacter& receiver) override {
    // The package leaves from the first empty place, which is the one just emptied if SetNumber
    // has already been given the lower number. With 2 left that is place 3, with 0 left place 1.
    // At 3 there is no fourth place, so place 1 serves. If the effect or the place is missing, the
    // holder is the start.
    Node* emptied = FindPart(m_carried.GetNode(), PathOf(m_number < kPlaces ? m_number + 1 : 1) + "effect_root");
    Throw(emptied ? emptied : m_holder.Get(), receiver);
  }

 private:
  static constexpr int32_t kPlaces = 3;

  // The number goes in twice: place 2 gives "low/packge_2/yinji_02/yinji_001/".
  static std::string PathOf(int32_t place) { return Engine::Format("low/packge_{0}/yinji_0{0}/yinji_001/", place); }

  int32_t m_number = 0;
};

class EnergyPackagePicture final : public PackagesPicture {
 public:
  explicit EnergyPackagePicture(const BSMBuffBase& buff) : PackagesPicture(buff, "pkg", "fly") {}

  // One effect stands for any number of packages and is hidden at 0.
  void SetNumber(int32_t number) override { m_carried.SetShow(number > 0); }
  void ThrowPackage(const LogicCharacter& receiver) override { Throw(m_holder, receiver); }
};

std::shared_ptr<ShownPicture> MakePicture(BuffPicture kind, const BSMBuffBase& buff, const LogicCharacter* other) {
  switch (kind) {
    case BuffPicture::ShelterLink:
      return std::make_shared<ShelterLinkPicture>(buff, other);
    case BuffPicture::Totem:
      return std::make_shared<TotemPicture>(buff);
    case BuffPicture::ImmunityBar:
      return std::make_shared<ImmunityBarPicture>(buff);
    case BuffPicture::MedicalPackages:
      return std::make_shared<MedicalPackagesPicture>(buff);
    case BuffPicture::EnergyPackage:
      return std::make_shared<EnergyPackagePicture>(buff);
    case BuffPicture::Cloak:
      // The cloak is made below the switch, so the function returns a picture even for a value
      // without a case.
      break;
  }
  return std::make_shared<CloakPicture>(buff);
}

}  // namespace

Shown BuffPictures::Show(BuffPicture kind, const BSMBuffBase& buff, const LogicCharacter* other, int32_t number) {
  const std::shared_ptr<ShownPicture> picture = MakePicture(kind, buff, other);
  // The number is set before the picture is handed out, so a package picture starts with the right
  // count.
  picture->SetNumber(number);
  m_pictures.push_back(picture);
  return picture;
}

// The handle is just compared with the list and never cast. One that is not in it, such as that of
// a picture already ended at once, gives null.
ShownPicture* BuffPictures::Find(const Shown& picture) const {
  const auto found = std::find(m_pictures.begin(), m_pictures.end(), picture);
  return found == m_pictures.end() ? nullptr : found->get();
}

void BuffPictures::End(const Shown& picture, bool atOnce) {
  if (ShownPicture* found = Find(picture)) found->End(atOnce);
  // A picture that ends gradually stays in the list, so a later call at once, or EndAll, still
  // reaches it. Removal comes after End, because the list may hold its last owner.
  if (atOnce) std::erase(m_pictures, picture);
}

void BuffPictures::EndAll() {
  // The list is emptied before the first End, so a call that leads back here finds nothing left to
  // end.
  for (const auto& picture : std::exchange(m_pictures, {})) picture->End(true);
}

}  // namespace CardView
