/*
 * Ties the names that scripts call to the C++ operations behind them, group by group. Each Add
 * takes the operation as a template argument, which may be a plain function such as
 * LuaRemoveWindow or a constant object such as RemoveCanvasAutoAdapter, and its result takes the
 * next Add. The string alone is what scripts see, so a C++ function can be renamed freely while a
 * changed string breaks its callers. Values after the string stand in for trailing parameters that
 * a script leaves out.
 */
#include "engine/render/Camera.h"
#include "net/driver/NetReqQueue.h"
#include "net/driver/NetSocketProtocol.h"
#include "ui/facade/ScriptOperations.h"
#include "ui/facade/canvas/Bars.h"
#include "ui/facade/canvas/Choices.h"
#include "ui/facade/canvas/Geometry.h"
#include "ui/facade/canvas/Inputs.h"
#include "ui/facade/canvas/Pictures.h"
#include "ui/facade/canvas/Strings.h"
#include "ui/facade/canvas/Texts.h"
#include "ui/facade/canvas/Touches.h"
#include "ui/facade/canvas/Windows.h"
#include "ui/root/windows/MVUIManager.h"
#include "ui/widgets/layout/MVUIUtils.h"

namespace {

// The size of the area that takes taps, as three numbers; the third is 0. A box collider isn't asked.
void ClickSizeWithoutPath(Engine::Node* node, float& x, float& y, float& z) {
  // A wrapper is needed because the path stands before x, y and z: values for omitted arguments
  // only work from the end of the list, so the path alone can't be left out by naming a default.
  MVUINew::GetBoxColliderSizeNonAlloc(node, {}, x, y, z);
}

}  // namespace

void UiFacade::DescribeCanvasOperations(ScriptOperations& operations) {
  // The values after a name belong to the last parameters, in their order. With "", 0, 0 a script
  // may leave out the last three arguments of ForceSetRenderContainer, and with "", true, true
  // those of SetScrollView2DragEffect. A value added to or dropped from such a list moves the
  // others to different parameters, so the list has to change together with the signature.
  operations.Add<MVUINew::SetTransLocalPosOffset>("SetTransLocalPosOffset")
      .Add<MVUINew::SetImgSize>("SetImgSize")
      .Add<MVUINew::SetWidgetSize>("SetWidgetSize")
      .Add<MVUINew::SetRectTransformSize>("SetRectTransformSize")
      .Add<MVUINew::GetWidgetSize>("GetWidgetSize")
      .Add<MVUINew::GetRectTransformSize>("GetRectTransformSize")
      .Add<MVUINew::GetRenderContainerSize>("GetRenderContainerSize")
      .Add<MVUINew::ForceSetRenderContainer>("ForceSetRenderContainer", "", 0, 0)
      .Add<MVUINew::ForceSetRectSize>("ForceSetRectSize", "", 0, 0)
      .Add<MVUINew::ForceSetRenderContainerMargin>("ForceSetRenderContainerMargin", "", 0, 0)
      .Add<MVUINew::GetRenderContainerMargin>("GetRenderContainerMargin")
      .Add<MVUINew::SetDirty>("SetDirty")
      .Add<MVUINew::UpdateView>("UpdateView")
      .Add<MVUINew::UpdateViewSelf>("UpdateViewSelf")
      .Add<MVUINew::DisableLayout>("DisableLayout")
      .Add<MVUINew::SetAlign>("SetAlign")
      .Add<MVUINew::SetScrollView2Size>("SetScrollView2Size", "", 0, 0)
      .Add<MVUINew::SetScrollView2DragEffect>("SetScrollView2DragEffect", "", true, true)
      .Add<MVUINew::SetScrollViewDynamicClipEffect>("SetScrollViewDynamicClipEffect")
      .Add<MVUINew::SetPanelClipOffset>("SetPanelClipOffset")
      .Add<MVUINew::CalculateBounds>("CalculateBounds")
      .Add<MVUINew::CalculateRelativeWidgetBounds>("CalculateRelativeWidgetBounds")
      .Add<MVUINew::CalculateAbsoluteWidgetBounds>("CalculateAbsoluteWidgetBounds");

  // GetBoxColliderSizeNonAlloc appears twice under one name, once with a path and once through
  // ClickSizeWithoutPath, so the two are told apart by their arguments alone. An overload needs
  // such a function with a name of its own, since an overloaded name can't be a template argument
  // without saying which version is meant.
  operations.Add<MVUINew::SetClickable>("SetClickable")
      .Add<MVUINew::SetEventThrough>("SetEventThrough")
      .Add<MVUINew::SetPassScrollEvent>("SetPassScrollEvent")
      .Add<MVUINew::SetPassScrollEventForScrollView>("SetPassScrollEventForScrollView")
      .Add<MVUINew::SetClickArea>("SetClickArea", Engine::Vector2())
      .Add<MVUINew::SetClickPadding>("SetClickPadding")
      .Add<MVUINew::GetLeastClickSize>("GetLeastClickSize")
      .Add<MVUINew::SetBoxColliderSize>("SetBoxColliderSize")
      .Add<MVUINew::SetBoxColliderSizeCenter>("SetBoxColliderSizeCenter")
      .Add<MVUINew::GetBoxColliderSize>("GetBoxColliderSize")
      .Add<MVUINew::GetBoxColliderSizeNonAlloc>("GetBoxColliderSizeNonAlloc")
      .Add<ClickSizeWithoutPath>("GetBoxColliderSizeNonAlloc");

  // GetTextFont and SetUseEmoji have one omittable argument at the end. The Outline8 operations
  // come as a pair for two kinds of text, and the script picks the kind by the name it calls.
  operations.Add<MVUINew::SetText>("SetText")
      .Add<MVUINew::SetTextOneStr>("SetTextOneStr")
      .Add<MVUINew::SetUGUIText>("SetUGUIText")
      .Add<MVUINew::SetUGUITextWithEllipsis>("SetUGUITextWithEllipsis")
      .Add<MVUINew::GetText>("GetText")
      .Add<MVUINew::GetTextFont>("GetTextFont", "")
      .Add<MVUINew::GetTextLength>("GetTextLength")
      .Add<MVUINew::GetUnderLineString>("GetUnderLineString")
      .Add<MVUINew::SetUseEmoji>("SetUseEmoji", "")
      .Add<MVUINew::CalculateLabelHeight>("CalculateLabelHeight")
      .Add<MVUINew::GetUGUITextPreferredSize>("GetUGUITextPreferredSize")
      .Add<MVUINew::SetUGUITextOutline8Enable>("SetUGUITextOutline8Enable")
      .Add<MVUINew::SetHudTextOutline8Enable>("SetHudTextOutline8Enable")
      .Add<MVUINew::ResetTypeWriterEffect>("ResetTypeWriterEffect")
      .Add<MVUINew::FinishTypeWriterEffect>("FinishTypeWriterEffect")
      .Add<MVUINew::SetAllTextUseUnitWord>("SetAllTextUseUnitWord")
      .Add<MVUINew::GetTextUseUnitWord>("GetTextUseUnitWord")
      .Add<MVUINew::SetTextUseUnitWord>("SetTextUseUnitWord");

  // The spelling GetMonthDayTimeTelve is part of what scripts call, so it has to stay in the
  // string even if the C++ name should change.
  operations.Add<MVUINew::SetDocLabelData>("SetDocLabelData")
      .Add<MVUINew::SetTextsEditor>("SetTextsEditor")
      .Add<MVUINew::InsertColorForString>("InsertColorForString")
      .Add<MVUINew::GetConvertedString>("GetConvertedString")
      .Add<MVUINew::GetMonthDayTimeTelve>("GetMonthDayTimeTelve")
      .Add<MVUINew::GetTimeString>("GetTimeString");

  // SetInputText carries the same three values, "", false and false, that MVUI::SetInputText of
  // the older kit has as its defaults, so both kits treat a short call alike in this respect. The
  // cancel, touch and select callbacks may omit their last argument; for the change and submit
  // callbacks no such value is given here.
  operations.Add<MVUINew::GetInputText>("GetInputText")
      .Add<MVUINew::SetInputText>("SetInputText", "", false, false)
      .Add<MVUINew::SetInputDefaultText>("SetInputDefaultText")
      .Add<MVUINew::InputActive>("InputActive")
      .Add<MVUINew::SetInputSelected>("SetInputSelected")
      .Add<MVUINew::SetInputCharacterLimit>("SetInputCharacterLimit")
      .Add<MVUINew::SetInputValidateInt>("SetInputValidateInt")
      .Add<MVUINew::SetInputHide>("SetInputHide")
      .Add<MVUINew::SetInputAllTextOnFocus>("SetInputAllTextOnFocus")
      .Add<MVUINew::InteractableInputField>("InteractableInputField")
      .Add<MVUINew::SetInputInteractable>("SetInputInteractable")
      .Add<MVUINew::SetInputChangeCallback>("SetInputChangeCallback")
      .Add<MVUINew::SetInputSubmitCallback>("SetInputSubmitCallback")
      .Add<MVUINew::SetInputCancelCallback>("SetInputCancelCallback", "")
      .Add<MVUINew::SetInputTouchCallback>("SetInputTouchCallback", "")
      .Add<MVUINew::SetInputSelectCallback>("SetInputSelectCallback", "")
      .Add<MVUINew::BindEventTrigger>("BindEventTrigger")
      .Add<MVUINew::CalculateInputTextHeight>("CalculateInputTextHeight")
      .Add<MVUINew::UpdateChatInputSize>("UpdateChatInputSize");

  // For SetEffect the omitted tail is an empty text followed by a null, so the operation has to
  // cope with a null last argument.
  operations.Add<MVUINew::SetIcon>("SetIcon")
      .Add<MVUINew::SetStaticIcon>("SetStaticIcon")
      .Add<MVUINew::SetImg>("SetImg")
      .Add<MVUINew::SetUGUIImage>("SetUGUIImage")
      .Add<MVUINew::SetEffect>("SetEffect", "", nullptr)
      .Add<MVUINew::SetTextureTypeFilled>("SetTextureTypeFilled")
      .Add<MVUINew::SetTextureFillDirRadial360>("SetTextureFillDirRadial360")
      .Add<MVUINew::SetTextureFillDirVertical>("SetTextureFillDirVertical")
      .Add<MVUINew::SetTextureFillAmount>("SetTextureFillAmount")
      .Add<MVUINew::SetTextureInvertFill>("SetTextureInvertFill")
      .Add<MVUINew::ShowTextureFillAmountAnimation>("ShowTextureFillAmountAnimation");

  // SetCheckBox repeats the defaults of MVUI::SetCheckBox, an empty path and two times false, and
  // SetAnimTab can arrive with nulls for its last two arguments.
  operations.Add<MVUINew::SetCheckBox>("SetCheckBox", "", false, false)
      .Add<MVUINew::GetCheckBox>("GetCheckBox")
      .Add<MVUINew::SetCheckBoxGroup>("SetCheckBoxGroup", "")
      .Add<MVUINew::SetTab>("SetTab")
      .Add<MVUINew::SetTabSelf>("SetTabSelf")
      .Add<MVUINew::GetTabActiveName>("GetTabActiveName")
      .Add<MVUINew::SetAnimTab>("SetAnimTab", "", nullptr, nullptr)
      .Add<MVUINew::SetBtn>("SetBtn")
      .Add<MVUINew::SetReward>("SetReward");

  // The plain and the UGUI progress bars have separate setters and getters, so a script has to use
  // the pair that fits the control. No values for omitted arguments are given in this group.
  operations.Add<MVUINew::SetProgressBar>("SetProgressBar")
      .Add<MVUINew::GetProgressBar>("GetProgressBar")
      .Add<MVUINew::SetProgressBarUGUI>("SetProgressBarUGUI")
      .Add<MVUINew::GetProgressBarUGUI>("GetProgressBarUGUI")
      .Add<MVUINew::SetProgressBarStep>("SetProgressBarStep")
      .Add<MVUINew::SetProgressBarValueRange>("SetProgressBarValueRange")
      .Add<MVUINew::SetProgressBarCallback>("SetProgressBarCallback")
      .Add<MVUINew::SetProgressBarSubmitCallback>("SetProgressBarSubmitCallback")
      .Add<MVUINew::SetProgressBarClickCallback>("SetProgressBarClickCallback")
      .Add<MVUINew::SetOnAllChange>("SetOnAllChange");

  // A function used as a template argument loses the default arguments of its declaration, so the
  // -1 of LuaRemoveWindow in Windows.h has to be written again here; change both together.
  // GetUICamera, GetUIRootScale and GetUIRootSize are script names that differ from the C++ ones,
  // uiCamera, UIScale and GetVisibleRect. The last four entries reach past the UI to the queue and
  // the protocol of the network.
  operations.Add<MVUINew::RegisterUIWindowListener>("RegisterUIWindowListener")
      .Add<MVUINew::UnRegisterUIWindowListener>("UnRegisterUIWindowListener")
      .Add<MVUINew::RemoveCanvasAutoAdapter>("RemoveCanvasAutoAdapter")
      .Add<MVUINew::SetRemoveWindowFunc>("SetRemoveWindowFunc")
      .Add<MVUINew::LuaRemoveWindow>("LuaRemoveWindow", -1)
      .Add<MVUINew::AddReloadBackground>("AddReloadBackground")
      .Add<MVUINew::RemoveReloadBackground>("RemoveReloadBackground")
      .Add<&MVUIManager::uiCamera>("GetUICamera")
      .Add<&MVUIManager::UIScale>("GetUIRootScale")
      .Add<&MVUIUtils::GetVisibleRect>("GetUIRootSize")
      .Add<MVUINew::LoadingOver>("LoadingOver")
      .Add<MVUINew::TestCrash>("TestCrash", "")
      .Add<&NetReqQueue::SetMaxSendingListSize>("SetMaxSendingListSize")
      .Add<&NetReqQueue::SetMaxTotalListSize>("SetMaxTotalListSize")
      .Add<&NetSocketProtocol::AddLowPriorityCmd>("AddLowPriorityCmd")
      .Add<&NetSocketProtocol::RemoveLowPriorityCmd>("RemoveLowPriorityCmd");
}
