/*
 * Tells the engine's type system what each overlay class exposes, and adds the classes to a
 * registry. The Describe functions are static members, which lets them name private fields. The
 * update intervals go through DescribeFields, while DescribeState takes other values, static ones
 * among them. DescribeOverlays is the entry point that registers the classes.
 */
#include "devtools/module.h"

#include "devtools/Describing.h"
#include "devtools/overlays/GameInfo.h"
#include "devtools/overlays/MemoryPanels.h"
#include "devtools/overlays/ShowIDFA.h"
#include "devtools/overlays/StatusLines.h"
#include "devtools/overlays/TimeCost.h"
#include "engine/render/PipelineSettings.h"

using DevTools::DescribeMethods;
using Engine::DescribeFields;
using Engine::DescribeState;
using Engine::TypeInfo;

void ShowFPS::Describe(TypeInfo<ShowFPS>& type) {
  using C = ShowFPS;
  DescribeFields<&C::f_UpdateInterval>(type);
  DescribeState<&C::instance, &C::URPAssets, &C::f_Resoultion, &C::style_FPS>(type);
  // The meter is not described itself; its values appear as properties of the overlay, through
  // getters that take it as const. Despite its name, f_LastInterval is the time at which the
  // current sample began, not a length.
  type.ExtensionProperty<[](const C& overlay) { return overlay.m_meter.rate; }>("f_Fps")
      .ExtensionProperty<[](const C& overlay) { return overlay.m_meter.frames; }>("i_Frames")
      .ExtensionProperty<[](const C& overlay) { return overlay.m_meter.sampleStart; }>("f_LastInterval")
      .Method<&C::GetInstance>("GetInstance");
}

void ShowLuaMemory::Describe(TypeInfo<ShowLuaMemory>& type) {
  DescribeState<&ShowLuaMemory::m_lua_memory>(type);
}

// Empty because the class has no fields of its own; it reads everything while drawing.
void ShowNetwork::Describe(TypeInfo<ShowNetwork>&) {}

void DebugInfo::Describe(TypeInfo<DebugInfo>& type) {
  DescribeState<&DebugInfo::active_hash, &DebugInfo::inactive_hash>(type);
}

void ShowIDFA::Describe(TypeInfo<ShowIDFA>& type) {
  using C = ShowIDFA;
  DescribeState<&C::id_1, &C::id_2, &C::id_3, &C::id_4, &C::id_5, &C::close_btn>(type);
  DescribeMethods<&C::OnCloseBtn>(type);
}

void MemoryDebugger::Describe(TypeInfo<MemoryDebugger>& type) {
  using C = MemoryDebugger;
  DescribeFields<&C::MemRefreshInterval>(type);
  DescribeState<&C::instance, &C::showDebug, &C::DPResPanel, &C::MemInfoText, &C::MemRefreshRemain, &C::PSS_mem,
                &C::LstTouchCount>(type);
  // These two are static, so they can be called before an instance exists. Toggle and Refresh are
  // not listed.
  DescribeMethods<&C::CreateInstance, &C::DestoryInstance>(type);
}

void ProfilerPanel::Describe(TypeInfo<ProfilerPanel>& type) {
  using C = ProfilerPanel;
  DescribeFields<&C::updateInterval>(type);
  // Listing frames here is what makes a written value possible, and so why CountFrame raises it to
  // at least 1 before dividing.
  DescribeState<&C::OpenProfile, &C::timeleft, &C::accum, &C::frames, &C::framerate, &C::memory>(type);
}

void GameInfo::Describe(TypeInfo<GameInfo>& type) {
  using C = GameInfo;
  DescribeFields<&C::updateInterval>(type);
  DescribeState<&C::m_openWin, &C::windowRect, &C::scrollPosition, &C::m_style, &C::m_fpsText, &C::fSample,
                &C::m_usedHeapSize, &C::m_monoHeapSize, &C::m_monoUsedSize, &C::m_totalReservedMemory,
                &C::m_TotalAllocatedMemory, &C::m_totalUnusedReservedMenory, &C::m_curLoadRes, &C::m_curUnLoadRes,
                &C::m_dynamicEntity, &C::m_cacheEntity, &C::m_effectInfo, &C::m_mtInfo>(type);
  // The same three meter values as in ShowFPS, under other names. Here lastInterval is again the
  // start time of the sample.
  type.ExtensionProperty<[](const C& window) { return window.m_meter.rate; }>("fps")
      .ExtensionProperty<[](const C& window) { return window.m_meter.frames; }>("frames")
      .ExtensionProperty<[](const C& window) { return window.m_meter.sampleStart; }>("lastInterval");
}

void TimeCost::Describe(TypeInfo<TimeCost>& type) {
  // The constructor is described with one string, the prefix, which matches the only constructor
  // the class declares. A change to its parameters has to be made here as well.
  DescribeState<&TimeCost::m_prefix, &TimeCost::m_time, &TimeCost::m_count>(type.Constructor<std::string>());
  DescribeMethods<&TimeCost::LogCost>(type);
}

// Every class described above is added here. A new overlay needs its own Describe and a line in
// this list.
void DescribeOverlays(Engine::ClassRegistry& registry) {
  registry.Add<ShowFPS>();
  registry.Add<ShowLuaMemory>();
  registry.Add<ShowNetwork>();
  registry.Add<DebugInfo>();
  registry.Add<ShowIDFA>();
  registry.Add<MemoryDebugger>();
  registry.Add<ProfilerPanel>();
  registry.Add<GameInfo>();
  registry.Add<TimeCost>();
}
