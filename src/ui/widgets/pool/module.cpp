/*
 * Registers the pool's item component with the class registry and describes its key, Init and
 * Return under those names.
 */
#include "ui/widgets/module.h"

#include "engine/scene/Component.h"
#include "engine/values/TypeInfo.h"
#include "ui/widgets/pool/MVUIPool.h"

void MVUIPoolItem::Describe(Engine::TypeInfo<MVUIPoolItem>& type) {
  type.Base<Engine::Component>()
      .Field<&MVUIPoolItem::m_key>("key")
      .Method<&MVUIPoolItem::Init>("Init")
      .Method<&MVUIPoolItem::Return>("Return");
}

void DescribeWidgetPool(Engine::ClassRegistry& registry) {
  registry.Add<MVUIPoolItem>();
}
