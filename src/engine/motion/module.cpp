/*
 * Describes the motion types by name, so that they can be reached through a ClassRegistry.
 * DescribeMotion adds the types, and each has a static Describe that lists its methods or fields
 * in a TypeInfo. The lists are written by hand: a new method or field has to be entered here as
 * well as in its class. Default arguments are repeated too, because a pointer to a function
 * doesn't carry them.
 */
#include "engine/motion/module.h"

#include "engine/motion/Tweens.h"
#include "engine/scene/Node.h"
#include "engine/values/Fields.h"

namespace Engine {

void Tween::Describe(TypeInfo<Tween>& type) {
  // Each Defaults belongs to the method right before it, so the order of this chain matters.
  // SetUnscaled and SetLate default to true: called without an argument, they switch their setting
  // on.
  type.Method<&Tween::SetEase>("SetEase")
      .Method<&Tween::SetDelay>("SetDelay")
      .Method<&Tween::SetLoops>("SetLoops")
      .Defaults(0)
      .Method<&Tween::SetUnscaled>("SetUnscaled")
      .Defaults(true)
      .Method<&Tween::SetLate>("SetLate")
      .Defaults(true)
      .Method<&Tween::SetTarget>("SetTarget")
      .Method<&Tween::SetId>("SetId")
      .Method<&Tween::OnStep>("OnStep")
      .Method<&Tween::OnComplete>("OnComplete")
      .Method<&Tween::OnEnd>("OnEnd");
  type.Method<&Tween::Kill>("Kill")
      .Defaults(false)
      .Method<&Tween::Pause>("Pause")
      .Method<&Tween::Play>("Play")
      .Method<&Tween::Restart>("Restart")
      .Method<&Tween::GoTo>("GoTo")
      .Defaults(true);
  type.Method<&Tween::IsAlive>("IsAlive")
      .Method<&Tween::IsPlaying>("IsPlaying")
      .Method<&Tween::IsCompleted>("IsCompleted")
      .Method<&Tween::IsDone>("IsDone")
      .Method<&Tween::Position>("Position")
      .Method<&Tween::Duration>("Duration");
}

// Base names Tween as the parent, so only what Sequence adds is listed.
void Sequence::Describe(TypeInfo<Sequence>& type) {
  type.Base<Tween>()
      .Method<&Sequence::Append>("Append")
      .Method<&Sequence::AppendCallback>("AppendCallback")
      .Method<&Sequence::AppendInterval>("AppendInterval")
      .Method<&Sequence::Join>("Join")
      .Method<&Sequence::Insert>("Insert")
      .Method<&Sequence::InsertCallback>("InsertCallback");
}

// The parameter `type` hides the field of that name; the qualified `&Path::type` still means the
// field.
void Path::Describe(TypeInfo<Path>& type) {
  DescribeFields<&Path::points, &Path::type, &Path::resolution>(type);
}

void Shake::Describe(TypeInfo<Shake>& type) {
  DescribeFields<&Shake::strength, &Shake::vibrato, &Shake::randomness, &Shake::snapping, &Shake::fadingOut,
                 &Shake::seed>(type);
}

// A template has no address of its own, so `To` is entered as its float instantiation; the other
// value types aren't listed. Neither are Live, Of, Start, Step, ShowBeginnings and Clear.
void Tweens::Describe(TypeInfo<Tweens>& type) {
  // Runs a number from what `get` gives when the tween begins, after its delay, to `end` within so many seconds, and
  // hands each step to `set`. `snapping` rounds the steps to whole numbers.
  type.Method<&Tweens::To<float>>("To")
      .Defaults(false)
      .Method<&Tweens::Count>("Count")
      .Method<&Tweens::Wait>("Wait")
      .Method<&Tweens::Row>("Row");
  // The defaults must match those in the header. For the two rotations 0 is RotateMode::ShortWay,
  // the first enumerator, so reordering that enum would change what a call without a mode does.
  type.Method<&Tweens::MoveTo>("MoveTo")
      .Defaults(false)
      .Method<&Tweens::MoveLocalTo>("MoveLocalTo")
      .Defaults(false)
      .Method<&Tweens::MoveAxisTo>("MoveAxisTo")
      .Defaults(false)
      .Method<&Tweens::MoveLocalAxisTo>("MoveLocalAxisTo")
      .Defaults(false)
      .Method<&Tweens::MoveAnchoredTo>("MoveAnchoredTo")
      .Defaults(false)
      .Method<&Tweens::MoveAnchoredAxisTo>("MoveAnchoredAxisTo")
      .Defaults(false)
      .Method<&Tweens::RotateTo>("RotateTo")
      .Defaults(0)
      .Method<&Tweens::RotateLocalTo>("RotateLocalTo")
      .Defaults(0)
      .Method<&Tweens::ScaleTo>("ScaleTo")
      .Method<&Tweens::ScaleAxisTo>("ScaleAxisTo")
      .Method<&Tweens::MoveAlong>("MoveAlong")
      .Method<&Tweens::MoveLocalAlong>("MoveLocalAlong")
      .Method<&Tweens::ShakePosition>("ShakePosition");
  // Ends the tweens of that target, or only those with the id. With `complete` they jump to their end first.
  type.Method<[](const TweenTarget& target, std::optional<bool> complete, Tweens::Id id) {
        // `complete` stands before `id`, so it is optional here: a caller can leave it empty and
        // still give an id. Empty counts as false.
        Tweens::Kill(target, complete.value_or(false), id);
      }>("Kill")
      .Method<&Tweens::KillAll>("KillAll")
      .Defaults(false)
      .Method<&Tweens::Pause>("Pause")
      .Method<&Tweens::PauseAll>("PauseAll")
      .Method<&Tweens::Play>("Play")
      .Method<&Tweens::PlayAll>("PlayAll")
      .Method<&Tweens::Restart>("Restart")
      .Method<&Tweens::RestartAll>("RestartAll");
}

void DescribeMotion(ClassRegistry& registry) {
  // Tween is added ahead of Sequence, which names it as its base.
  registry.Add<Tween>();
  registry.Add<Sequence>();
  registry.Add<Path>();
  registry.Add<Shake>();
  registry.Add<Tweens>();
}

}  // namespace Engine
