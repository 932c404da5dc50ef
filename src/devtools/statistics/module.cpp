/*
 * Describes the statistics classes and report records by name to the engine's type system, and
 * adds them to the class registry. DescribeStatistics is the entry; the Describe functions list
 * the members for each class. The member names matter beyond C++, since the report's JSON takes
 * its keys from them, so renaming a field changes the output.
 */
#include "devtools/module.h"

#include "devtools/Describing.h"
#include "devtools/statistics/CallStatistics.h"
#include "devtools/statistics/EffectCheck.h"
#include "devtools/statistics/OverDrawRenderer.h"
#include "devtools/statistics/ShowLuaCFuncCall.h"

using DevTools::DescribeMethods;
using Engine::DescribeFields;
using Engine::DescribeState;
using Engine::TypeInfo;

void ShowLuaCFuncCall::Describe(TypeInfo<ShowLuaCFuncCall>& type) {
  using C = ShowLuaCFuncCall;
  DescribeFields<&C::scene_name, &C::show_general>(type);
  DescribeMethods<&C::AddNewLuaCallFunc, &C::Save>(type);
  // These three are given as getters only. Statistics() is private and its class has no
  // description, so lambdas inside this member function pick single figures from it.
  type.Property<&C::IsCounting>("init")
      .Property<[] { return Statistics().PeriodStart(); }>("last_frame_count")
      .Property<[] { return Statistics().Calls(); }>("call_total_num");
}

void OverDrawRenderer::Describe(TypeInfo<OverDrawRenderer>& type) {
  type.Base<Engine::PipelineRenderer>();
  DescribeFields<&OverDrawRenderer::overDrawQuad, &OverDrawRenderer::overDrawTransparent>(type);
}

void EditorCheckController::Describe(TypeInfo<EditorCheckController>& type) {
  using C = EditorCheckController;
  DescribeFields<&C::m_List, &C::kitUiTemplate, &C::uiTemplate, &C::fightTemplate, &C::bigMapTemplate,
                 &C::smallMapTemplate>(type);
  // OnCreated fills four of these five lists; kitUiEffect starts out empty.
  DescribeState<&C::kitUiEffect, &C::uiEffect, &C::bigslgeffect, &C::fightEffect, &C::littleslgEffect>(type);
  DescribeMethods<&C::ReadToTxt>(type);
}

void EditorCheckData::EffectAttriResult::Describe(TypeInfo<EffectAttriResult>& type) {
  using R = EffectAttriResult;
  // The constructor without arguments is described along with the fields, so that a result can be
  // made empty, filled in and passed to AddList.
  DescribeFields<&R::path, &R::prefabName, &R::timer, &R::averageOverdraw, &R::maxOverdraw, &R::averageDrawCallCount,
                 &R::maxDrawCallCount, &R::averageParticleCount, &R::maxParticleCount>(type.Constructor<>());
}

void EditorCheckData::Describe(TypeInfo<EditorCheckData>& type) {
  using C = EditorCheckData;
  // All three are static, so there is one list of results and one position for the whole program.
  DescribeState<&C::curIndex, &C::canContinue, &C::data>(type);
  DescribeMethods<&C::ClearList, &C::AddList, &C::GetList>(type);
}

void EditorCheckUtils::Describe(TypeInfo<EditorCheckUtils>&) {}

// The header only declares this template. A new kind of figure has to be used in a description in
// this file, or its Describe is never instantiated and the program doesn't link.
template <class Record>
void DevTools::ReportFigure<Record>::Describe(TypeInfo<Record>& type) {
  // The pointers are to members of the base, while the description is the derived Record's. The
  // word "template" is needed because the type of `type` depends on Record.
  DescribeFields<&ReportFigure::value, &ReportFigure::errorflag>(type.template Constructor<>());
}

void outputdataeffcet::Describe(TypeInfo<outputdataeffcet>& type) {
  using R = outputdataeffcet;
  // Several fields bear the name of their own type; qualified with R, the name means the field.
  DescribeFields<&R::cname, &R::prefabname, &R::timer, &R::averageoverdraw, &R::maxoverdraw, &R::averagedrawcallcount,
                 &R::maxdrawcallcount, &R::averageparticlecount, &R::maxparticlecount, &R::path>(type.Constructor<>());
}

void profilerdataeffcet1::Describe(TypeInfo<profilerdataeffcet1>& type) {
  using R = profilerdataeffcet1;
  DescribeFields<&R::productname, &R::resulttype, &R::svnrevision, &R::time>(type.Constructor<>());
}

void profilerdataeffcet::Describe(TypeInfo<profilerdataeffcet>& type) {
  DescribeFields<&profilerdataeffcet::profilerdata, &profilerdataeffcet::outputdataeffcet>(type.Constructor<>());
}

// Each class added here has a static Describe for its own type.
void DescribeStatistics(Engine::ClassRegistry& registry) {
  registry.Add<ShowLuaCFuncCall>();
  registry.Add<OverDrawRenderer>();
  registry.Add<EditorCheckController>();
  registry.Add<EditorCheckData>();
  registry.Add<EditorCheckUtils>();
  registry.Add<profilerdataeffcet>();  // with the records in it
}
