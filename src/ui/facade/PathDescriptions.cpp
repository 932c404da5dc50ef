// The operations of ui/root/, for scripts.

#include "engine/canvas/RectangleMask.h"
#include "engine/render/Camera.h"
#include "engine/text/Text.h"
#include "ui/facade/ScriptOperations.h"
#include "ui/root/events/UIMsgPlugin.h"
#include "ui/root/paths/Activity.h"
#include "ui/root/paths/Application.h"
#include "ui/root/paths/Children.h"
#include "ui/root/paths/Components.h"
#include "ui/root/paths/Effects.h"
#include "ui/root/paths/Layers.h"
#include "ui/root/paths/Measures.h"
#include "ui/root/paths/Names.h"
#include "ui/root/paths/Owners.h"
#include "ui/root/paths/Placement.h"
#include "ui/root/paths/Searches.h"
#include "ui/root/paths/Styles.h"

// Registers the node operations under the names that scripts call, one Add for each. The name is a
// separate string: renaming a C++ function leaves the script's name as it was, while changing the
// string breaks scripts that use it. Add returns the same object, so the rows chain, and the split
// into several statements only groups them.
void UiFacade::DescribePathOperations(ScriptOperations& operations) {
  using Engine::Node;
  // Values after the name fill the last parameters. A plain function needs them here even if its
  // declaration has defaults, since a function pointer carries none: "" lets a call leave out the
  // path, and true does so for a trailing flag. A row with kEndsWithPath gets its "" from Add,
  // which refuses further values at compile time, so it stands with its name alone.
  operations.Add<MVUINew::GetTrans>("GetTrans", "")
      .Add<MVUINew::HasTrans>("HasTrans", "")
      .Add<MVUINew::GetRectTrans>("GetRectTrans", "")
      .Add<MVUINew::FindRectTrans>("FindRectTrans")
      .Add<MVUINew::FindTrans>("FindTrans", true)
      .Add<MVUINew::FindUITrans>("FindUITrans", true)
      .Add<MVUINew::FindTransByEndName>("FindTransByEndName", true)
      .Add<MVUINew::FindParentTransByEndName>("FindParentTransByEndName", true)
      .Add<MVUINew::GetAllTrans>("GetAllTrans")
      .Add<MVUINew::SetErrorLevel>("SetErrorLevel");

  // The false of ChangeLayer fills only its last parameter; those before it stay required.
  // Wherever one of these signatures has a bool, WithFlags::Run takes an Engine::Flag in its
  // place.
  operations.Add<MVUINew::SetActive>("SetActive")
      .Add<MVUINew::SetActiveSelf>("SetActiveSelf")
      .Add<MVUINew::SetActiveAllDirectChild>("SetActiveAllDirectChild")
      .Add<MVUINew::GetActive>("GetActive")
      .Add<MVUINew::GetActiveSelf>("GetActiveSelf")
      .Add<MVUINew::GetUIActive>("GetUIActive")
      .Add<MVUINew::SetLayer>("SetLayer")
      .Add<MVUINew::ChangeLayer>("ChangeLayer", false);

  // The three message operations have a name each instead of sharing one, so they can be passed
  // here without Pick.
  operations.Add<MVUINew::GetComponent>("GetComponent", "")
      .Add<MVUINew::GetComponentList>("GetComponentList")
      .Add<MVUINew::AddComponent>("AddComponent")
      .Add<MVUINew::SetComponentEnable>("SetComponentEnable")
      .Add<MVUINew::DestroyComponent>("DestroyComponent")
      .Add<MVUINew::SendMessage>("SendMessage")
      .Add<MVUINew::SendMessageWithParam>("SendMessageWithParam")
      .Add<MVUINew::SendMessageWithVector2Param>("SendMessageWithVector2Param")
      .Add<MVUINew::SetCanvasEventCamera>("SetCanvasEventCamera")
      .Add<MVUINew::SetCanvasGroupBlocksRaycasts>("SetCanvasGroupBlocksRaycasts")
      .Add<MVUINew::SetAllRigidbodyIsKinematic>("SetAllRigidbodyIsKinematic")
      .Add<MVUINew::FixBlockBtn>("FixBlockBtn")
      .Add<MVUINew::SetUIMsgPlugin>("SetUIMsgPlugin");

  // AddChild is overloaded, so its bare name would be ambiguous as a template argument. Pick
  // chooses one overload by its signature, and both are registered under the same name: one takes
  // a node, the other a node and an Engine::Object.
  operations.Add<Engine::Pick<Node*(Node*)>(&MVUINew::AddChild)>("AddChild")
      .Add<Engine::Pick<Node*(Node*, Engine::Object*)>(&MVUINew::AddChild)>("AddChild")
      .Add<MVUINew::CreateEmptyRectTransform>("CreateEmptyRectTransform")
      .Add<MVUINew::SetChild>("SetChild")
      .Add<MVUINew::DestroyAllChilds>("DestroyAllChilds")
      .Add<MVUINew::DestroyChildrenWhenFrameEnd>("DestroyChildrenWhenFrameEnd")
      .Add<MVUINew::DestroySelf>("DestroySelf")
      .Add<MVUINew::DestroyObj>("DestroyObj")
      .Add<MVUINew::SetAsFront>("SetAsFront")
      .Add<MVUINew::SetSiblingIndex>("SetSiblingIndex");

  // No row from here on passes defaults: it either ends with its path, which Add handles, or has
  // none.
  operations.Add<MVUINew::SetTransPos>("SetTransPos")
      .Add<MVUINew::SetTransWorldPos>("SetTransWorldPos")
      .Add<MVUINew::SetTransAngles>("SetTransAngles")
      .Add<MVUINew::SetLocalPosition>("SetLocalPosition")
      .Add<MVUINew::SetPosition>("SetPosition")
      .Add<MVUINew::SetLocalScale>("SetLocalScale")
      .Add<MVUINew::AdjustModelProperty>("AdjustModelProperty");

  operations.Add<MVUINew::SetParams>("SetParams")
      .Add<MVUINew::RemoveParams>("RemoveParams")
      .Add<MVUINew::GetParams>("GetParams")
      .Add<MVUINew::Matches>("Matches")
      .Add<MVUINew::StringContains>("StringContains")
      .Add<MVUINew::StringReplace>("StringReplace");

  operations.Add<MVUINew::GetTransUIWindow>("GetTransUIWindow")
      .Add<MVUINew::GetTransViewNames>("GetTransViewNames")
      .Add<MVUINew::GetTransCamera>("GetTransCamera")
      .Add<MVUINew::IsPad>("IsPad")
      .Add<MVUINew::LoadMainSceneFinish>("LoadMainSceneFinish")
      .Add<MVUINew::Reload>("Reload");

  operations.Add<MVUINew::SetStyle>("SetStyle")
      .Add<MVUINew::SetDisplayStyle>("SetDisplayStyle")
      .Add<MVUINew::CalculateMinTextHeight>("CalculateMinTextHeight")
      .Add<MVUINew::ScaleParticles>("ScaleParticles")
      .Add<MVUINew::UpdateClip>("UpdateClip")
      .Add<MVUINew::Clip>("Clip")
      .Add<MVUINew::CalcClipArea>("CalcClipArea");
}
