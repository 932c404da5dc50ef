#pragma once

#include "framework/runtime/entities/NewEntity.h"

namespace Engine {
class Animator;
}  // namespace Engine

namespace MavoGame {

// An entity with an animator and bones. It starts animations by their animator parameters and follows the animator's
// states to tell when they have ended. Entities that are bound to it, such as effects on its bones, are shown and
// hidden with it.
class BoneEntity : public NewEntity {
 public:
  // By what an animation is started: a switch or a trigger of the animator.
  enum class AnimParaType { None, Bool, Trigger };
  // How far an animation is.
  enum class PlayAnimStep { ReadyEnter, InState, Finish };

  struct AnimActionInfo;
  using AnimEndEvent = Engine::Callback<void(std::shared_ptr<AnimActionInfo>)>;
  using StateNames = Engine::Array<std::string>;

  // One followed animation. A finished record is used again for the next.
  struct AnimActionInfo {
    static constexpr int32_t kEndedByTransition = 1, kLeftItsStates = 2, kPlayedOut = 3;  // the values of completeType

    int32_t layer = 0;
    std::string paraName;
    AnimParaType paraType = AnimParaType::None;
    StateNames stateNames;
    int32_t preNameHash = 0;           // of the state that it entered
    int64_t preEndedTransitions = 0;   // of the layer, at the last check
    bool isInterruptDiffSelf = false;  // a transition to another of its states ends it, too
    bool canInterrupt = false;
    PlayAnimStep step = PlayAnimStep::Finish;
    AnimEndEvent endEvent;
    int32_t completeType = 0;

    bool IsActive() const { return step != PlayAnimStep::Finish; }
    static void Describe(Engine::TypeInfo<AnimActionInfo>& type);
  };

  static constexpr float maxNormalizedTime = 1.05f;  // beyond it a state is played out

  using NewEntity::NewEntity;
  void Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo) override;
  void Update(float fTime, float fDTime) override;
  void UpdateBaseInfo(Resource& res) override;
  void SetShow(bool bActive, bool bStop) override;

  // Among the nodes that were active at the first search; of two the later one. "" and "0" mean none.
  Engine::Node* GetBone(std::string_view name);
  // The bond ends by itself when either entity is removed.
  void AddBindObject(NewEntity& entity);
  // Ends a bond that AddBindObject has made.
  void RemoveBindObject(const NewEntity& entity);

  void Play(bool bPlay);  // resumes or pauses
  // How fast its animations run; 1 is usual.
  void SetSpeed(float speed);
  // How much a layer of its animator counts, from 0 to 1. Layer 0 always counts in full.
  void SetLayerWeight(int32_t layer, float weight);
  // False without an animator, for a state that the layer lacks, and while an animation that cannot be interrupted runs
  // there. Only an animation with an end callback is followed.
  bool PlayAnimatorBool(std::string_view paraName, bool active, const StateNames& stateNames, int32_t layer,
                        bool canInterrupt, bool isInterruptDiffSelf, AnimEndEvent endEvent);
  // Starts an animation by a trigger of the animator, otherwise as PlayAnimatorBool does.
  bool PlayAnimatorTrigger(std::string_view paraName, const StateNames& stateNames, int32_t layer, bool canInterrupt,
                           bool isInterruptDiffSelf, AnimEndEvent endEvent);
  // Looks whether the followed animations have ended. The program calls it in each frame.
  void _UpdateAnima(float fTime, float fDTime);

  bool IsValid() const { return m_isValid; }  // the animator was set up, and the entity not revived since
  Engine::Animator* GetAnimator() const;

  // For debugging: has GetStateName know the names of the usual states.
  void InitState();
  // The name of a usual state by its hash, once InitState has run; "NULL" for others.
  std::string GetStateName(int32_t hash) const;

  static void Describe(Engine::TypeInfo<BoneEntity>& type);

  bool HasAnimatorBlendTree = false;  // the animator has the parameter "forward"

 protected:
  void CheckInterruptPickUp();

  Engine::Ref<Engine::Animator> cacheAnimator;

 private:
  using Actions = std::vector<std::shared_ptr<AnimActionInfo>>;
  struct BoundEntity {
    std::weak_ptr<NewEntity> entity;
    int32_t handle;
  };

  bool PlayAnimatorByPara(AnimActionInfo wanted, bool active);
  bool HasStates(const StateNames& stateNames, int32_t layer) const;
  void Follow(std::shared_ptr<AnimActionInfo> action);

  bool m_isFollowing = false;  // some record may be active
  bool isPlay = false;
  bool m_isValid = false;
  float preSpeed = 1;
  std::vector<Engine::Ref<Engine::Node>> m_bones;
  Engine::Dictionary<std::string, Engine::Ref<Engine::Node>> m_dicBone;
  std::vector<BoundEntity> m_bindObject;
  std::vector<Actions> curAnimatorActionInfos;  // by layer
  Engine::Dictionary<int32_t, std::string> cacheName;
};

}  // namespace MavoGame
