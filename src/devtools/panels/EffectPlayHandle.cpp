/*
 * Loads all effect templates once at the start, then keeps one live copy of the chosen one. Both
 * buttons lead to Show, which replaces the copy.
 */
#include "devtools/panels/EffectPlayHandle.h"

#include "devtools/Controls.h"
#include "engine/content/Instantiate.h"
#include "engine/content/Resources.h"
#include "engine/content/Template.h"
#include "engine/scene/Scene.h"

void EffectPlayHandle::OnStart() {
  DevTools::AddClickListener(next_btn, {this, &EffectPlayHandle::Next});
  DevTools::AddClickListener(pre_btn, {this, &EffectPlayHandle::Previous});
  for (Engine::Asset* effect : Engine::Resources::LoadAll(SkillPath, Engine::ClassOf<Engine::Template>())) {
    objs.emplace_back(static_cast<Engine::Template*>(effect));
  }
  Show(0);
}

void EffectPlayHandle::Show(int64_t position) {
  const int64_t count = std::ssize(objs);
  if (count == 0) return;
  // Wraps at both ends: with 5 effects, -1 becomes 4 and 5 becomes 0. An empty list has returned
  // above, as the remainder needs a count above 0.
  index = static_cast<int32_t>((position % count + count) % count);
  // The old copy goes first, so two effects are never shown together.
  Engine::DestroyNow(CurSkill);
  const Engine::Template* effect = objs[index];
  if (!effect) return;  // it was unloaded

  CurSkill = Engine::Instantiate(*effect);
  CurSkill->SetName(effect->Root().Name());
  CurSkill->SetLocalPosition({});
  CurSkill->SetLocalRotation({});
  CurSkill->SetLocalScale(Engine::Vector3::One);
  DevTools::SetLabel(skill_name, "技能名字:" + CurSkill->Name());
}
