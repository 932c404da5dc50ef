/*
 * Fills one registry with the classes of the whole engine by calling the Describe function of each
 * module in turn. A new module needs both its include and its call here, or its classes stay
 * unknown to the registry. A call can do more than add classes: DescribeMedia also ties file
 * extensions to loaders, so without it those assets would lose their loading too.
 */
#include "engine/module.h"

#include "engine/animation/module.h"
#include "engine/canvas/module.h"
#include "engine/content/module.h"
#include "engine/controls/module.h"
#include "engine/device/module.h"
#include "engine/graphs/module.h"
#include "engine/kit/module.h"
#include "engine/media/module.h"
#include "engine/motion/module.h"
#include "engine/phone/module.h"
#include "engine/physics/module.h"
#include "engine/pointer/module.h"
#include "engine/render/module.h"
#include "engine/scene/module.h"
#include "engine/script/module.h"
#include "engine/text/module.h"
#include "engine/values/module.h"

namespace Engine {

void DescribeEngine(ClassRegistry& registry) {
  DescribeValues(registry);
  DescribeScene(registry);
  DescribeDevice(registry);
  DescribeContent(registry);
  DescribeMotion(registry);
  DescribePhysics(registry);
  DescribeRender(registry);
  DescribeCanvas(registry);
  DescribePointer(registry);
  DescribeControls(registry);
  DescribeGraphs(registry);
  DescribeText(registry);
  DescribeKit(registry);
  DescribeMedia(registry);
  DescribePhone(registry);
  DescribeAnimation(registry);
  DescribeScript(registry);
}

}  // namespace Engine
