/*
 * Declares which members of each test panel the engine's type information exposes, and registers
 * the panels. Each Describe sorts members into fields, state and methods, while computed values
 * become extension properties. DescribeTestPanels then adds every class described here to the
 * registry, so a new panel needs both a Describe and a line there.
 */
#include "devtools/module.h"

#include "devtools/Describing.h"
#include "devtools/panels/AutoTest.h"
#include "devtools/panels/BattlePanels.h"
#include "devtools/panels/EffectPlayHandle.h"
#include "devtools/panels/ServicePanels.h"
#include "devtools/panels/TestUIWindow.h"
#include "engine/content/Template.h"
#include "engine/render/Camera.h"

using DevTools::DescribeMethods;
using Engine::DescribeFields;
using Engine::DescribeState;
using Engine::TypeInfo;

void AutoTest::Describe(TypeInfo<AutoTest>& type) {
  using C = AutoTest;
  DescribeMethods<&C::StartTest, &C::StopTest, &C::GetTestId, &C::RequestRecordUpload, &C::RequestExecuteUpload>(type);
}

void RPGBattleTestUI::Describe(TypeInfo<RPGBattleTestUI>& type) {
  using C = RPGBattleTestUI;
  DescribeState<&C::isPlayer>(type);
  // The player's side first.
  type.ExtensionProperty<[](const C& panel) {
        // The panel keeps these values per side, so the getters gather them into arrays with the
        // left side at index 0. If only the right side has infinite HP, the result is {false,
        // true}. Each read builds a new array, so changing the result doesn't change the panel.
        return Engine::Array<bool>{panel.m_left.hasInfiniteHp, panel.m_right.hasInfiniteHp};
      }>("m_infinite_hp")
      .ExtensionProperty<[](const C& panel) {
        return Engine::Array<Engine::Ref<Engine::Node>>{panel.m_left.infiniteHpBox, panel.m_right.infiniteHpBox};
      }>("m_infinite_hp_check_box_trans");
  DescribeMethods<&C::OnChangePlayerBtnClicked, &C::OnSkillBtnClicked, &C::OnInfiniteHpCheckBoxClicked,
                  &C::OnLoadConfigBtnClicked, &C::OnDrawBtnClicked, &C::OnInterruptBtnClicked, &C::OnPvpAutoBtn>(type);
}

void DevTools::ClickMessage::Describe(TypeInfo<ClickMessage>& type) {
  DescribeFields<&ClickMessage::method>(type);
}

void ChangeSkillSpeed::Describe(TypeInfo<ChangeSkillSpeed>& type) {
  DescribeFields<&ChangeSkillSpeed::Stages>(type);
}

// Exposes no members, but the class is still registered below.
void HudTestController::Describe(TypeInfo<HudTestController>&) {}

void EffectPlayHandle::Describe(TypeInfo<EffectPlayHandle>& type) {
  using C = EffectPlayHandle;
  DescribeFields<&C::skill_name, &C::next_btn, &C::pre_btn, &C::sceneCam, &C::SkillPath>(type);
  DescribeState<&C::index, &C::objs, &C::CurSkill>(type);
  DescribeMethods<&C::Next, &C::Previous>(type);
}

// The render tree and the first-frame flag are left out, as they serve only OnFrame's own work.
void TestUIWindow::Describe(TypeInfo<TestUIWindow>& type) {
  DescribeState<&TestUIWindow::m_window_trans, &TestUIWindow::m_camera>(type);
}

// The constructor has already filled this list, so a new panel starts with usable ids.
void IAPExample::Describe(TypeInfo<IAPExample>& type) {
  DescribeFields<&IAPExample::m_product_id_list>(type);
}

void PrivacyAlertTest::Describe(TypeInfo<PrivacyAlertTest>&) {}

void DescribeTestPanels(Engine::ClassRegistry& registry) {
  registry.Add<AutoTest>();
  registry.Add<RPGBattleTestUI>();
  registry.Add<DevTools::ClickMessage>();
  registry.Add<ChangeSkillSpeed>();
  registry.Add<HudTestController>();
  registry.Add<EffectPlayHandle>();
  registry.Add<TestUIWindow>();
  registry.Add<IAPExample>();
  registry.Add<PrivacyAlertTest>();
}
