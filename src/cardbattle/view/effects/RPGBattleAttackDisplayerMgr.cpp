/*
 * Turns an effect record into a pooled entity that stands at the right place. Both play methods
 * take the same path: choose the file, load it from the pool, set what can be set at once, leave
 * the steps that need the loaded node to WhenLoaded, and ask for the return. The static methods
 * share one instance, which OnCreated stores in the scene's fresh state; before that, the play
 * methods give back an empty effect. The instance also maps each running cast to its displayer,
 * from the first DisplayerOf until EndCast or ForgetCasts.
 */
#include "cardbattle/view/effects/RPGBattleAttackDisplayerMgr.h"

#include <set>

#include "assets/update/AssetUpdateManager.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/GameMistakes.h"
#include "cardbattle/sim/data/SkillShow.h"
#include "cardbattle/sim/skill/LogicSkillPlayer.h"
#include "cardbattle/view/effects/CardBattleEntity.h"
#include "cardbattle/view/effects/EffectComponents.h"
#include "cardbattle/view/effects/HeldEffect.h"
#include "cardbattle/view/effects/RpgBattleEffectPool.h"
#include "cardbattle/view/stage/RPGBattleManager.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/Camera.h"
#include "engine/render/EffectRenderers.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Text.h"
#include "ui/root/paths/Searches.h"

using CardView::HeldEffect;
using Engine::Node;
using Engine::Quaternion;
using Engine::Vector3;

namespace {

using FollowType = EnumRPGBattleEffectFollowType;

struct EffectPlacerState {
  Engine::Ref<RPGBattleAttackDisplayerMgr> instance;
  std::set<std::string> missingFiles;  // that the log has named
};

// The file "Skill/Fire_01" becomes "fightgame%cardbattle%skill%fire_01.assetbundle".
std::string BundleOf(const RPGBattleEffectInfo& info) {
  return "fightgame%cardbattle%" + Engine::Replace(Engine::ToLower(info.fileName), "/", "%") + ".assetbundle";
}

// A file that the asset list knows but that isn't downloaded yet is no mistake and stays out of
// the log. The set is keyed by file, so when two records share a missing file, only the first
// record's id is logged.
void NameMissingFile(const RPGBattleEffectInfo& info) {
  if (AssetUpdateManager::GetAssetInfo("fightgame", BundleOf(info))) return;
  if (!Engine::FreshState<EffectPlacerState>().missingFiles.insert(info.fileName).second) return;
  LogMistake("The battle effect \"" + info.id + "\" has no file: \"" + info.fileName + "\" doesn't exist");
}

// Adds a tenth of a second to the record's duration: 2 gives a return after 2.1 seconds, and 0
// after 0.1. A negative duration sets no timer, so the effect stays until its holder returns it or
// the pool is cleared.
void ScheduleReturn(const HeldEffect& effect, const RPGBattleEffectInfo& info) {
  if (info.FixDuration() >= fp::_0) effect.Return((info.FixDuration() + fp(1) / fp(10)).AsFloat());
}

// Stands in when GetEffectFileName gives an empty name. It gets its timer like the others, and the
// pool destroys it on return because it has no name to be kept under.
HeldEffect PlayDefaultEffect(const RPGBattleEffectInfo& info) {
  NameMissingFile(info);
  const HeldEffect effect = RpgBattleEffectPool::LoadDefaultEffect();
  ScheduleReturn(effect, info);
  return effect;
}

// Moves the effect 0.4 units towards the camera: with a camera looking along +z, an effect at z =
// 5 goes to 4.6. This is an offset from the present position, so it has to come after the placing.
void ProcessShowOnTop(Node& object) {
  const RPGBattleManager* manager = RPGBattleManager::Instance();
  if (!manager || !manager->scene_camera) return;
  object.SetPosition(object.Position() - manager->scene_camera->GetNode().Forward().Normalized() * 0.4f);
}

// A reused effect would draw its trails from where it was last.
void ProcessEffect(CardBattleEntity& entity, bool showOnTop) {
  // Shifted before the trails are cleared, so that the shift itself leaves no streak.
  if (showOnTop) ProcessShowOnTop(*entity.GetObject());
  for (auto* trail : entity.GetObject()->GetAllBelow<Engine::TrailRenderer>()) trail->Clear();
  for (Engine::ParticleSystem* system : entity.ParticleSystemList()) {
    if (system && system->hasTrails) system->Clear();
  }
}

// For effects that don't follow: they take the mount point's position but the unit's rotation.
// Mirroring flips the sign of the present scale, so it relies on LoadEffect setting a reused
// effect back to (1, 1, 1).
void PlaceOnce(CardBattleEntity& entity, const Node& unit, const Node& mount, const RPGBattleEffectInfo& info,
               const EffectPlayInfo& play) {
  entity.SetPos(mount.Position());
  Vector3 scale = entity.GetScale();
  if (play.use_character_scale && unit.LocalScale().x < 0 && info.need_z_mirror) scale.z = -scale.z;
  // Without rotation, the side decides the mirroring: a unit at x = 3 hit by a giver at x = -2
  // gets a scale x of -1. Equal x values mirror too, and without a giver nothing is mirrored.
  if (info.rotate_type != EffectRotateType::NotRotate) {
    entity.SetRot(unit.Rotation());
  } else if (play.giver_trans && unit.Position().x >= play.giver_trans->Position().x) {
    scale.x = -scale.x;
  }
  entity.SetScale(scale);
}

void PlaceFollower(Node& object, FollowType follow, Node* mount, bool isMirrored) {
  if (follow == FollowType::Follow) {
    // The pool has already made the effect a child of the mount point, so zero local values put it
    // exactly there.
    object.SetLocalPosition({});
    object.SetLocalRotation({});
  } else if (follow == FollowType::FollowNotAsChild) {
    // A reused effect may already carry this component, so the target is set anew each time.
    object.GetOrAdd<RPGBattleFollowTarget>()->TargetTrans = mount ? mount : object.Parent();
    object.SetPosition(mount ? mount->Position() : Vector3());
    const Quaternion turn = Quaternion::FromEuler({0, isMirrored ? 180.0f : 0.0f, 0});
    // The half turn is multiplied on the right, so it goes around the mount point's own y axis.
    object.SetRotation((mount ? mount->Rotation() : Quaternion()) * turn);
  }
}

}  // namespace

void RPGBattleAttackDisplayerMgr::OnCreated() {
  Engine::FreshState<EffectPlacerState>().instance = this;
}

RPGBattleAttackDisplayerMgr* RPGBattleAttackDisplayerMgr::Instance() {
  return Engine::FreshState<EffectPlacerState>().instance;
}

Node* RPGBattleAttackDisplayerMgr::EffectRoot() {
  const RPGBattleAttackDisplayerMgr* placer = Instance();
  if (!placer) return nullptr;
  return placer->GlobalEffectRoot ? placer->GlobalEffectRoot.Get() : &placer->GetNode();
}

HeldEffect RPGBattleAttackDisplayerMgr::PlayEffectOnCharacter(Node* trans, const RPGBattleEffectInfo* effect_info,
                                                              const EffectPlayInfo& play_info) {
  Node* root = EffectRoot();
  if (!root || !trans || !effect_info || effect_info->id.empty()) return {};
  const RPGBattleEffectInfo& info = *effect_info;
  Node& mount = FindMountPoint(*trans, info.mount_point);
  const std::string file = GetEffectFileName(info, play_info.ignore_close_effect);
  if (file.empty()) return PlayDefaultEffect(info);

  // Only a Follow effect hangs below the mount point; the others go under the common root and
  // don't inherit the unit's movement.
  const HeldEffect effect = RpgBattleEffectPool::LoadEffect(file, info.is_follow == FollowType::Follow ? mount : *root);
  if (effect && info.is_follow == FollowType::NotFollow) PlaceOnce(*effect.Get(), *trans, mount, info, play_info);
  // The load may end after this call, so the callback takes copies of the record's values and not
  // references to the record or the play info. The unit's mirroring is likewise the one at the
  // time of the call.
  effect.WhenLoaded(
      [mount = Engine::Ref<Node>(&mount), follow = info.is_follow, onTop = info.show_on_top,
       isMirrored = play_info.use_character_scale && trans->LocalScale().x < 0](CardBattleEntity& entity) {
        PlaceFollower(*entity.GetObject(), follow, mount, isMirrored);
        ProcessEffect(entity, onTop);
      });
  ScheduleReturn(effect, info);
  return effect;
}

HeldEffect RPGBattleAttackDisplayerMgr::PlayEffectOnWorld(Vector3 position, const RPGBattleEffectInfo* effect_info) {
  Node* root = EffectRoot();
  if (!root || !effect_info || effect_info->id.empty()) return {};
  const std::string file = GetEffectFileName(*effect_info, false);
  if (file.empty()) return PlayDefaultEffect(*effect_info);

  const HeldEffect effect = RpgBattleEffectPool::LoadEffect(file, *root);
  if (CardBattleEntity* entity = effect.Get()) {
    entity->SetPos(position);
    // With another rotate type, the effect keeps the root's rotation, which LoadEffect gave it.
    if (effect_info->rotate_type == EffectRotateType::NotRotate) entity->SetRot({});
  }
  effect.WhenLoaded([onTop = effect_info->show_on_top](CardBattleEntity& entity) { ProcessEffect(entity, onTop); });
  ScheduleReturn(effect, *effect_info);
  return effect;
}

// The record's own file needs both conditions: it is downloaded, and effects are switched on or
// the caller ignores the switch. Otherwise the default name is the answer, and it may be empty.
std::string RPGBattleAttackDisplayerMgr::GetEffectFileName(const RPGBattleEffectInfo& effect_info,
                                                           bool ignore_close_effect) {
  const bool isDownloaded = AssetUpdateManager::IsAssetDownloaded("fightgame", BundleOf(effect_info), true, 10);
  const bool isWanted = RPGBattleManager::OpenEffect || ignore_close_effect;
  return isDownloaded && isWanted ? effect_info.fileName : effect_info.default_file_name;
}

Node& RPGBattleAttackDisplayerMgr::FindMountPoint(Node& trans, std::string_view mount_point, bool include_unactive) {
  if (mount_point.empty()) return trans;
  if (Node* found = MVUI::FindTrans(&trans, mount_point, include_unactive)) return *found;
  Debuger::LogError("no this mount point. mount point name: " + std::string(mount_point));
  return trans;
}

std::shared_ptr<RPGBattleAttackDisplayer> RPGBattleAttackDisplayerMgr::DisplayerOf(LogicSkillPlayer& cast) {
  // The displayer keeps a reference to the attacker, so the attacker must outlive it.
  const auto make = [&] { return std::make_shared<RPGBattleAttackDisplayer>(*cast.m_attacker); };
  // An entry made after EndCast would have no second EndCast to remove it, so a cast that has left
  // gets a displayer outside the map.
  if (!Instance() || cast.HasLeft()) return make();
  std::shared_ptr<RPGBattleAttackDisplayer>& displayer = Instance()->m_displayers[&cast];
  if (!displayer) displayer = make();
  return displayer;
}

void RPGBattleAttackDisplayerMgr::EndCast(const LogicSkillPlayer* cast, bool isBroken) {
  if (!Instance()) return;
  // The pointer serves only as a key and is not followed. Taking the entry out matters because a
  // later cast could get the same address and would find the old displayer. A second call for the
  // same cast finds nothing and does nothing.
  const auto entry = Instance()->m_displayers.extract(cast);
  if (!entry) return;
  isBroken ? entry.mapped()->DestroyAllEffects() : entry.mapped()->DestroyEffectsWhichNeedToDelete();
}

// Drops the displayers without calling either of their destroy methods.
void RPGBattleAttackDisplayerMgr::ForgetCasts() {
  if (Instance()) Instance()->m_displayers.clear();
}
