/*
 * Runs motions that hold other motions: a group passes Start and Update on to its parts and asks
 * IsDone to learn when it is finished itself. Sequence does this for one part at a time, Spawn for
 * all of them together, and Repeat for the same part again and again. Start sets the target and
 * clears the completed mark, so it has to come before the updates. A group must not contain
 * itself, or these calls would recurse without end.
 */
#include "base/tween/Groups.h"

#include <algorithm>
#include <limits>

#include "base/tween/Families.h"
#include "engine/values/Error.h"

namespace TweenActions {
template <class Family>
void GroupMotion<Family>::Start(Engine::Node* target) {
  m_target = target;
  m_completed = false;
}

template <class Family>
void GroupMotion<Family>::CheckPart(const MotionPtr<Family>& part) const {
  // The part searches its own children: if B holds A, giving B to A throws. A missing part passes.
  if (part && part->Contains(*this)) throw Engine::ArgumentError("A motion cannot contain itself.");
}

template <class Family>
void PartsMotion<Family>::Init(float duration, Nodes nodes) {
  // Checks all parts before it changes anything, so a throw leaves the group as it was.
  for (const auto& node : nodes) this->CheckPart(node);
  this->m_duration = duration;
  m_nodes = std::move(nodes);
}

template <class Family>
bool PartsMotion<Family>::Contains(const Motion<Family>& motion) const {
  return this == &motion ||
         std::ranges::any_of(m_nodes, [&](const auto& node) { return node && node->Contains(motion); });
}

template <class Family>
PartsMotion<Family>::PartsMotion(MotionPtr<Family> node, const Nodes& others) : m_nodes{std::move(node)} {
  m_nodes.insert(m_nodes.end(), others.begin(), others.end());
  // The constructors of Sequence and Spawn rely on this when they ask each part for its duration.
  if (std::ranges::count(m_nodes, nullptr) > 0) throw Engine::NullReference();
}

template <class Family>
Sequence<Family>::Sequence(MotionPtr<Family> node, const Nodes& others) : PartsMotion<Family>(std::move(node), others) {
  for (const auto& part : this->m_nodes) this->m_duration += part->GetDuration();
}

template <class Family>
void Sequence<Family>::Start(Engine::Node* target) {
  if (this->m_nodes.empty()) throw Engine::RangeError("a sequence without motions");
  GroupMotion<Family>::Start(target);
  m_nodeIndex = 0;
  StartNode();
}

template <class Family>
void Sequence<Family>::StartNode() {
  if (const auto node = this->m_nodes[m_nodeIndex]) node->Start(this->m_target);
}

template <class Family>
void Sequence<Family>::Update(float dt) {
  // The index can lie past the end if Init has set a shorter list since the start.
  if (this->m_completed || m_nodeIndex >= this->m_nodes.size()) return;
  // The copy keeps the part alive if a callback in its update replaces the list.
  const auto node = this->m_nodes[m_nodeIndex];
  if (!node) return;  // without a node it never finishes
  node->Update(dt);
  if (!node->IsDone()) return;
  // Time left over isn't handed on: a part of 1 second that ends at 1.2 drops the 0.2.
  if (++m_nodeIndex < this->m_nodes.size()) {
    StartNode();
  } else {
    this->m_completed = true;
  }
}

template <class Family>
Spawn<Family>::Spawn(MotionPtr<Family> node, const Nodes& others) : PartsMotion<Family>(std::move(node), others) {
  // The longest part counts: 1, 2 and 0.5 seconds make 2.
  for (const auto& part : this->m_nodes) this->m_duration = std::max(this->m_duration, part->GetDuration());
}

template <class Family>
void Spawn<Family>::Start(Engine::Node* target) {
  GroupMotion<Family>::Start(target);
  for (const auto& node : Nodes(this->m_nodes)) {
    if (node) node->Start(target);
  }
}

template <class Family>
void Spawn<Family>::Update(float dt) {
  bool areAllDone = true;
  // Loops over a copy, since a callback in a part may replace m_nodes and invalidate the
  // iterators.
  for (const auto& node : Nodes(this->m_nodes)) {
    if (!node) continue;
    node->Update(dt);
    areAllDone = areAllDone && node->IsDone();
  }
  if (areAllDone) this->m_completed = true;
}

template <class Family>
void Repeat<Family>::Init(MotionPtr<Family> node, int32_t times) {
  if (!node) throw Engine::NullReference();
  this->CheckPart(node);
  m_innerNode = std::move(node);
  // "For ever" is the largest int32_t, and the duration is multiplied by it too.
  m_times = times < 1 ? std::numeric_limits<int32_t>::max() : times;
  this->m_duration = m_innerNode->GetDuration() * static_cast<float>(m_times);
}

template <class Family>
bool Repeat<Family>::Contains(const Motion<Family>& motion) const {
  return this == &motion || (m_innerNode && m_innerNode->Contains(motion));
}

template <class Family>
void Repeat<Family>::Start(Engine::Node* target) {
  if (!m_innerNode) throw Engine::NullReference("The Repeat has no motion to repeat.");
  GroupMotion<Family>::Start(target);
  m_count = 0;
  m_innerNode->Start(target);
}

template <class Family>
void Repeat<Family>::Update(float dt) {
  if (this->m_completed) return;
  const auto node = m_innerNode;
  if (!node) throw Engine::NullReference("The Repeat has no motion to repeat.");
  node->Update(dt);
  if (!node->IsDone()) return;
  // With m_times at 3, the part is started again after counts 1 and 2, and count 3 ends it.
  if (++m_count >= m_times) {
    this->m_completed = true;
  } else {
    node->Start(this->m_target);
  }
}

FOR_BOTH_FAMILIES(GroupMotion);
FOR_BOTH_FAMILIES(PartsMotion);
FOR_BOTH_FAMILIES(Sequence);
FOR_BOTH_FAMILIES(Spawn);
FOR_BOTH_FAMILIES(Repeat);

}  // namespace TweenActions
