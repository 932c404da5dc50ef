/*
 * Enters the classes and enumerations of the base code into the registry it is given, one block
 * for each namespace. Both helpers unfold their type list into one registry call per type, from
 * left to right, so a new type needs only its name in a list.
 */
#include "base/module.h"

#include "base/containers/JGameStream.h"
#include "base/math/CustomMath.h"
#include "base/math/Vector3d.h"
#include "base/runtime/CFrameTimeMgr.h"
#include "base/runtime/Debuger.h"
#include "base/runtime/FG_EventSystemMgr.h"
#include "base/runtime/GlobleConfig.h"
#include "base/runtime/TimeScaleMgr.h"
#include "base/tween/MVTweenExtend.h"
#include "base/tween/TweenCurve.h"
#include "base/tween/cctween.h"
#include "engine/values/TypeInfo.h"

namespace {

template <class... Classes>
void Add(Engine::ClassRegistry& registry) {
  (registry.Add<Classes>(), ...);
}

template <class... Enumerations>
void AddEnumerations(Engine::ClassRegistry& registry) {
  (registry.Add(Engine::EnumOf<Enumerations>()), ...);
}

}  // namespace

void DescribeBase(Engine::ClassRegistry& registry) {
  {
    using namespace MavoGame;
    // Debuger is written with :: because it lives in the global namespace.
    Add<CustomMath, Vector2d, Vector3d, JGameStream, CFrameEvent, CFrameTimeMgr, TimeScaleMgr, FG_EventSystemMgr,
        GlobleConfig, TweenCurve, Bezier, ::Debuger>(registry);
    AddEnumerations<FG_GameEvent>(registry);
  }
  {
    using namespace MVTweenExtend;
    Add<Motion, Sequence, Spawn, Repeat, CallFunc, Progress, Move, Tween>(registry);
    AddEnumerations<SmoothType, PosType>(registry);
  }
  {
    using namespace cctween;
    // Motion, Sequence, Move and others exist in MVTweenExtend too; the braces end each using
    // directive, without which these names would be ambiguous.
    Add<Motion, Sequence, Spawn, Repeat, Callback, Progress, Move, Tween>(registry);
    Add<Delay, Jump, Bezier, ccBezierConfig, Rotate, Scale, Alpha2D, Alpha3D>(registry);
    AddEnumerations<SmoothType, PosType>(registry);
  }
}
