/*
 * Registers the tween classes with the engine's type descriptions: their names, bases,
 * constructors, fields and methods. The templates that both families share are described once,
 * with kHasCreators choosing how a motion is made, and are then instantiated for each family. The
 * classes that only cctween has, and the curves of MavoGame, follow with descriptions of their
 * own.
 */
#include "base/tween/MVTweenExtend.h"
#include "base/tween/TweenCurve.h"
#include "base/tween/cctween.h"
#include "engine/values/Fields.h"

using Engine::Pick;
using Engine::TypeInfo;

namespace TweenActions {
namespace {

// Joins the family's name and the kind's: MVTweenExtend and "Move" give "MVTweenExtend.Move", so
// that the same kind in two families gets two names.
template <class Family>
std::string NameIn(std::string_view name) {
  return std::string(Family::kName) + "." + std::string(name);
}

// One family makes its motions with functions, and fills them anew; the other has constructors.
template <class Family>
constexpr bool kHasCreators = std::is_same_v<Family, MVTweenExtend::Family>;

// Kind stands behind the pack, so it has to be deduced from the type parameter; callers spell out
// the family and the constructor's arguments. Those arguments matter only to the family with
// constructors, as the other takes its signatures from Create and Init.
template <class Family, class... Arguments, class Kind>
void DescribeKind(TypeInfo<Kind>& type, std::string_view name) {
  type.Named(NameIn<Family>(name)).template Base<Motion<Family>>();
  if constexpr (kHasCreators<Family>) {
    type.template Constructor<>()
        // Makes a motion with these values. Tween.Run starts it.
        .template Method<&Kind::Create>("Create")
        // Gives a motion these values anew.
        .template Method<&Kind::Init>("Init");
  } else {
    type.template Constructor<Arguments...>();
  }
}

}  // namespace

// Apart from Smoothness these are virtual methods, and a pointer to one reaches the override of
// the actual kind. So the kinds name Motion as their base and needn't list them again.
template <class Family>
void Motion<Family>::Describe(TypeInfo<Motion>& type) {
  type.Named(NameIn<Family>("Motion"))
      .template Field<&Motion::smoothType>("smoothType")
      .template Method<&Motion::GetDuration>("GetDuration")
      .template Method<&Motion::IsDone>("IsDone")
      .template Method<&Motion::Start>("Start")
      .template Method<&Motion::Stop>("Stop")
      .template Method<&Motion::Update>("Update")
      .template Method<&Motion::Smoothness>("Smoothness");
}

// The constructor takes the first motion and then a list of the others. GroupMotion and
// PartsMotion have no Describe, so Motion is named as the base directly and the list they hold is
// added here.
template <class Family>
void Sequence<Family>::Describe(TypeInfo<Sequence>& type) {
  DescribeKind<Family, MotionPtr<Family>, Nodes>(type, "Sequence");
  type.template State<&Sequence::m_nodes>("nodes").Hidden();
}

template <class Family>
void Spawn<Family>::Describe(TypeInfo<Spawn>& type) {
  DescribeKind<Family, MotionPtr<Family>, Nodes>(type, "Spawn");
  type.template State<&Spawn::m_nodes>("nodes").Hidden();
}

// The inner motion is listed as state; the repeat counts are not.
template <class Family>
void Repeat<Family>::Describe(TypeInfo<Repeat>& type) {
  DescribeKind<Family, MotionPtr<Family>, int32_t>(type, "Repeat");
  type.template State<&Repeat::m_innerNode>("innerNode").Hidden();
}

// Doesn't go through DescribeKind: the name comes from the family, "CallFunc" in MVTweenExtend,
// and the creators are overloaded.
template <class Family>
void Call<Family>::Describe(TypeInfo<Call>& type) {
  type.Named(NameIn<Family>(Family::kCallName)).template Base<Motion<Family>>();
  type.template State<&Call::m_callback>("callback").Hidden();
  type.template State<&Call::m_callbackHasArg>("callbackHasArg").Hidden();
  type.template State<&Call::m_arg>("arg").Hidden();
  if constexpr (kHasCreators<Family>) {
    using Made = std::shared_ptr<Call>;
    // The address of an overloaded function is ambiguous, so Pick selects each one by its
    // signature. The argument stands before the callback that receives it.
    type.template Constructor<>()
        .template Method<Pick<Made(Plain)>(&Call::create)>("create")
        .template Method<Pick<Made(float, Plain)>(&Call::create)>("create")
        .template Method<Pick<Made(Engine::Value, WithArgument)>(&Call::create)>("create")
        .template Method<Pick<Made(float, Engine::Value, WithArgument)>(&Call::create)>("create")
        .template Method<Pick<void(float, Plain)>(&Call::Init)>("Init")
        .template Method<Pick<void(float, Engine::Value, WithArgument)>(&Call::Init)>("Init");
  } else {
    // Here the callback comes first and its argument after it, the other way round from create.
    type.template Constructor<Plain>()
        .template Constructor<float, Plain>()
        .template Constructor<WithArgument, Engine::Value>()
        .template Constructor<float, WithArgument, Engine::Value>();
  }
}

template <class Family>
void Progress<Family>::Describe(TypeInfo<Progress>& type) {
  // The three numbers are the duration, the value at the start and the value at the end.
  DescribeKind<Family, float, float, float, OnProgress>(type, "Progress");
  type.template State<&Progress::m_onProgress>("onProgress").Hidden();
}

template <class Family>
void Move<Family>::Describe(TypeInfo<Move>& type) {
  // Duration, distance, and the space in which the distance is measured.
  DescribeKind<Family, float, Engine::Vector3, PosType>(type, "Move");
}

template <class Family>
void Tween<Family>::Describe(TypeInfo<Tween>& type) {
  type.Named(NameIn<Family>("Tween"))
      .template Method<&Tween::Run>("Run")
      .Defaults("")
      .AllowsNil()
      .template Method<&Tween::Stop>("Stop")
      .template Method<&Tween::IsRunning>("IsRunning")
      .Defaults("");
}

// Other folders describe methods that take these motions, so the functions have to exist beyond this file.
#define DESCRIBE_BOTH(Kind)                                                                    \
  template void Kind<MVTweenExtend::Family>::Describe(TypeInfo<Kind<MVTweenExtend::Family>>&); \
  template void Kind<cctween::Family>::Describe(TypeInfo<Kind<cctween::Family>>&)
// Each line emits two functions, such as Motion<MVTweenExtend::Family>::Describe and
// Motion<cctween::Family>::Describe. A new shared kind needs a line too, or code elsewhere that
// uses its description won't link.
DESCRIBE_BOTH(Motion);
DESCRIBE_BOTH(Sequence);
DESCRIBE_BOTH(Spawn);
DESCRIBE_BOTH(Repeat);
DESCRIBE_BOTH(Call);
DESCRIBE_BOTH(Progress);
DESCRIBE_BOTH(Move);
DESCRIBE_BOTH(Tween);
#undef DESCRIBE_BOTH

}  // namespace TweenActions

namespace cctween {

// A plain class of one family, so unlike the templates above it needs neither a built name nor an
// instantiation.
void Delay::Describe(TypeInfo<Delay>& type) {
  type.Base<Motion>().Constructor<float>();
}

// Has Move as its base, and gets the methods of Motion through it.
void Jump::Describe(TypeInfo<Jump>& type) {
  type.Base<Move>().Constructor<float, Engine::Vector3, float, uint32_t, PosType>();
}

// Takes its points as one ccBezierConfig, which is described next so that it can be made and
// filled from outside.
void Bezier::Describe(TypeInfo<Bezier>& type) {
  type.Base<Move>().Constructor<float, ccBezierConfig>().Method<&Bezier::bezierat>("bezierat");
}

void ccBezierConfig::Describe(TypeInfo<ccBezierConfig>& type) {
  type.Constructor<>();
  Engine::DescribeFields<&ccBezierConfig::endPosition, &ccBezierConfig::controlPoint_1,
                         &ccBezierConfig::controlPoint_2>(type);
}

void Rotate::Describe(TypeInfo<Rotate>& type) {
  type.Base<Motion>().Constructor<float, Engine::Vector3>();
}

void Scale::Describe(TypeInfo<Scale>& type) {
  type.Base<Motion>().Constructor<float, Engine::Vector3>();
}

// The name depends on the component type: Graphic gives "cctween.Alpha2D", otherwise it is
// "cctween.Alpha3D". Reading the property asks the first component, while setting it writes to all
// of them.
template <class Shown>
void Alpha<Shown>::Describe(TypeInfo<Alpha>& type) {
  type.Named(std::is_same_v<Shown, Engine::Graphic> ? "cctween.Alpha2D" : "cctween.Alpha3D")
      .template Base<Motion>()
      .template Constructor<float, float, float, bool>()
      .template Property<&Alpha::alpha, &Alpha::SetAlpha>("alpha");
}
// Alpha.cpp instantiates the class without seeing this body, and an instantiation covers only
// members that are defined by then. So Describe has to be instantiated here.
template void Alpha2D::Describe(TypeInfo<Alpha2D>& type);
template void Alpha3D::Describe(TypeInfo<Alpha3D>& type);

}  // namespace cctween

namespace MavoGame {

// Not the motion cctween::Bezier: this one is made from four points, which stay open as fields.
void Bezier::Describe(TypeInfo<Bezier>& type) {
  using Engine::Vector3;
  type.Constructor<Vector3, Vector3, Vector3, Vector3>();
  Engine::DescribeFields<&Bezier::p0, &Bezier::p1, &Bezier::p2, &Bezier::p3>(type);
  type.Method<&Bezier::GetPointAtTime>("GetPointAtTime")
      .Method<&Bezier::CheckConstant>("CheckConstant")
      .Method<&Bezier::SetConstant>("SetConstant");
}

void TweenCurve::Describe(TypeInfo<TweenCurve>& type) {
  // Made empty; the values are then set through the fields below.
  type.Constructor<>();
  Engine::DescribeFields<&TweenCurve::m_curveTween, &TweenCurve::m_bAutoDir, &TweenCurve::from, &TweenCurve::front,
                         &TweenCurve::back, &TweenCurve::to, &TweenCurve::duration>(type);
  type.Method<&TweenCurve::amountPerDelta>("amountPerDelta")
      .Method<&TweenCurve::Start>("Start")
      .Method<&TweenCurve::Play>("Play")
      .Method<&TweenCurve::OnUpdate>("OnUpdate");
}

}  // namespace MavoGame
