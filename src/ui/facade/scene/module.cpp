/*
 * Enters the scene operations of MVUINew in a ScriptOperations table under names given as text.
 * DescribeSceneOperations is the way in: it hands the same table to five local functions, split by
 * subject, which add entries and keep no state. An entry consists of a function or function object
 * as the template argument, the name, and then values for trailing parameters that a call may
 * leave out. The names are separate strings, so renaming a function in C++ doesn't change the name
 * under which it is entered.
 */
#include "engine/render/RenderTexture.h"
#include "ui/facade/ScriptOperations.h"
#include "ui/facade/scene/Animators.h"
#include "ui/facade/scene/Atmosphere.h"
#include "ui/facade/scene/DepthTest.h"
#include "ui/facade/scene/LinesAndSprites.h"
#include "ui/facade/scene/LoadingIndicator.h"
#include "ui/facade/scene/MaterialSwaps.h"
#include "ui/facade/scene/MaterialValues.h"
#include "ui/facade/scene/Models.h"
#include "ui/facade/scene/Particles.h"
#include "ui/facade/scene/RayCasts.h"
#include "ui/facade/scene/RenderToImage.h"
#include "ui/facade/scene/ScreenMapping.h"
#include "ui/facade/scene/ShaderReplacement.h"
#include "ui/facade/scene/Sorting.h"

namespace UiFacade {
namespace {

using Engine::Camera;
using Engine::Material;
using Engine::Node;

void DescribeMaterialOperations(ScriptOperations& operations) {
  operations.Add<MVUINew::SetMaterialInt>("SetMaterialInt")
      .Add<MVUINew::SetMaterialFloat>("SetMaterialFloat")
      .Add<MVUINew::SetMaterialVector4>("SetMaterialVector4")
      .Add<MVUINew::SetAllMaterialFloat>("SetAllMaterialFloat")
      .Add<MVUINew::SetMaterialColor>("SetMaterialColor")
      .Add<MVUINew::SetMaterialPropertyBlockFloat>("SetMaterialPropertyBlockFloat")
      .Add<MVUINew::EnableMaterialProperty>("EnableMaterialProperty")
      .Add<MVUINew::SetAllMaterialvariant>("SetAllMaterialvariant")
      .Add<MVUINew::EnableMaterialPropertyOrigin>("EnableMaterialPropertyOrigin")
      .Add<MVUINew::SetTextureMaterialFloat>("SetTextureMaterialFloat")
      .Add<MVUINew::SetImageMaterialFloat>("SetImageMaterialFloat")
      .Add<MVUINew::SetImageMaterialColor>("SetImageMaterialColor");

  // Only the last entry of this chain has a default, the 0 for its last parameter.
  operations.Add<MVUINew::TweenMaterialFloat>("TweenMaterialFloat")
      .Add<MVUINew::TweenAllMaterialFloat>("TweenAllMaterialFloat")
      .Add<MVUINew::TweenAllMaterialPropertyFloat>("TweenAllMaterialPropertyFloat")
      .Add<MVUINew::TweenMaterialFade>("TweenMaterialFade")
      .Add<MVUINew::DOParticleFade>("DOParticleFade")
      .Add<MVUINew::MatrerialDOColor>("MatrerialDOColor")
      .Add<MVUINew::TweenSkinMaterialPropertyBlockColor>("TweenSkinMaterialPropertyBlockColor", 0);

  // `SetMaterial` is overloaded, so its name alone can't serve as a template argument; `Pick`
  // chooses one form by its signature. All three are entered under the same name. With the
  // defaults left out, the first form takes a material and a node and the third a text and a node,
  // so the type of the first argument tells them apart.
  operations.Add<Engine::Pick<void(Material*, Node*, bool)>(&MVUINew::SetMaterial)>("SetMaterial", false)
      .Add<Engine::Pick<void(std::string_view, Material*, Node*, bool)>(&MVUINew::SetMaterial)>("SetMaterial", false)
      .Add<Engine::Pick<void(std::string_view, Node*, std::string_view, bool)>(&MVUINew::SetMaterial)>("SetMaterial",
                                                                                                       "", false)
      .Add<MVUINew::SetShader>("SetShader", "", false)
      .Add<MVUINew::SetMeshRenderMaterial>("SetMeshRenderMaterial")
      .Add<MVUINew::GetAndSetMeshRenderMaterial>("GetAndSetMeshRenderMaterial")
      .Add<MVUINew::SetTextureMaterial>("SetTextureMaterial")
      .Add<MVUINew::SetTextureMaterialInstantiate>("SetTextureMaterialInstantiate")
      .Add<MVUINew::StaticBatchCombine>("StaticBatchCombine");

  // Defaults fill the parameters from the end. In the first two entries `false` stands for
  // `withChildren`, so a call without it changes only the node itself. In the third the last
  // parameter is `path`, so the empty text goes there, while `withChildren` and the shader table
  // must be given.
  operations.Add<MVUINew::ReplaceShader>("ReplaceShader", false)
      .Add<MVUINew::ReplaceShaderAndSetRenderQueue>("ReplaceShaderAndSetRenderQueue", false)
      .Add<MVUINew::ReplaceShaderAndSetRenderQueueWithDictAndPath>("ReplaceShaderAndSetRenderQueueWithDictAndPath", "")
      .Add<MVUINew::SwitchUIZTest>("SwitchUIZTest");
}

void DescribeDrawingOperations(ScriptOperations& operations) {
  operations.Add<MVUINew::SetGlobalColor>("SetGlobalColor")
      .Add<MVUINew::SetGlobalFloat>("SetGlobalFloat")
      .Add<MVUINew::InitGlobalColorConfig>("InitGlobalColorConfig")
      .Add<MVUINew::InitSceneFog>("InitSceneFog")
      .Add<MVUINew::SetCitySandSDFDistance>("SetCitySandSDFDistance", "")
      .Add<MVUINew::SetCitySandUnlock>("SetCitySandUnlock", "")
      .Add<MVUINew::TweenCitySandUnlock>("TweenCitySandUnlock")
      .Add<MVUINew::CitySandUnlockByPosList>("CitySandUnlockByPosList");

  // These must be the operations of MVUINew, since their namesakes in MVUI differ in reach: here
  // SetSortOrder sets renderers only, where the one of MVUI also takes panels, and SetRenderQueue
  // also changes images, where the one of MVUI takes renderers only. Default arguments are not
  // part of a C++ function's type, so the defaults of GetSortingOrder, SetSortingOrder and
  // GetUIPanelSortingLayerId are repeated from Sorting.h and have to be kept in step with it.
  operations.Add<MVUINew::SetRenderLayerOrder>("SetRenderLayerOrder")
      .Add<MVUINew::SetListRenderLayerOrder>("SetListRenderLayerOrder")
      .Add<MVUINew::SetSortLayer>("SetSortLayer")
      .Add<MVUINew::SetSortOrder>("SetSortOrder")
      .Add<MVUINew::SetFirstChildRenderOrder>("SetFirstChildRenderOrder")
      .Add<MVUINew::SetRenderQueue>("SetRenderQueue")
      .Add<MVUINew::GetSortingOrder>("GetSortingOrder", "")
      .Add<MVUINew::SetSortingOrder>("SetSortingOrder", false, false)
      .Add<MVUINew::SetUIPanelSortingLayerId>("SetUIPanelSortingLayerId")
      .Add<MVUINew::GetUIPanelSortingLayerId>("GetUIPanelSortingLayerId", "")
      .Add<MVUINew::SetCanvasSortingOrder>("SetCanvasSortingOrder")
      .Add<MVUINew::SetWidgetDepth>("SetWidgetDepth")
      .Add<MVUINew::GetWidgetDepth>("GetWidgetDepth");

  // Both forms of `GetWinDepth` take one argument, so only its type tells them apart: a window's
  // node or a view name as text. `SetUISceneLayer` can be called without a camera; the nodes then
  // change their layer and no culling mask is touched.
  operations.Add<MVUINew::SetViewLayer>("SetViewLayer")
      .Add<Engine::Pick<int32_t(Node*)>(&MVUINew::GetWinDepth)>("GetWinDepth")
      .Add<Engine::Pick<int32_t(std::string_view)>(&MVUINew::GetWinDepth)>("GetWinDepth")
      .Add<MVUINew::GetLayeredWinDepth>("GetLayeredWinDepth")
      .Add<MVUINew::SetCameraDepth>("SetCameraDepth")
      .Add<MVUINew::GetCameraLayer>("GetCameraLayer")
      .Add<MVUINew::GetLayerByName>("GetLayerByName")
      .Add<MVUINew::GetUISceneLayer>("GetUISceneLayer")
      .Add<MVUINew::SetUISceneLayer>("SetUISceneLayer", nullptr);

  operations.Add<MVUINew::SetSpriteRendererSize>("SetSpriteRendererSize")
      .Add<MVUINew::SetLineRendererPositionList>("SetLineRendererPositionList")
      .Add<MVUINew::SetLineRendererColor>("SetLineRendererColor")
      .Add<MVUINew::SetLineRendererSortingLayer>("SetLineRendererSortingLayer");
}

void DescribeEffectOperations(ScriptOperations& operations) {
  // Two defaults fill the last two parameters in their order. For `SetAnimatorTrigger` the last
  // one is `false` and the one before it the empty text, so a call can leave out the last or both,
  // but not the earlier one alone.
  operations.Add<MVUINew::SetAnimator>("SetAnimator")
      .Add<MVUINew::SetAnimatorInChildren>("SetAnimatorInChildren")
      .Add<MVUINew::SetAnimatorTrigger>("SetAnimatorTrigger", "", false)
      .Add<MVUINew::SetAnimatorTriggerInChildren>("SetAnimatorTriggerInChildren")
      .Add<MVUINew::SetControllerTrigger>("SetControllerTrigger")
      .Add<MVUINew::GetAnimatorStateSpeed>("GetAnimatorStateSpeed")
      .Add<MVUINew::SetAnimatorInteger>("SetAnimatorInteger")
      .Add<MVUINew::SetAnimatorIntegerInChildren>("SetAnimatorIntegerInChildren")
      .Add<MVUINew::SetAnimatorSpeedInChildren>("SetAnimatorSpeedInChildren")
      .Add<MVUINew::SetAnimationProgress>("SetAnimationProgress")
      .Add<MVUINew::SetAnimatorNormalizedTime>("SetAnimatorNormalizedTime")
      .Add<MVUINew::SetAnimatorUpdate>("SetAnimatorUpdate")
      .Add<MVUINew::SetAnimatorUpdateMode>("SetAnimatorUpdateMode", "")
      .Add<MVUINew::GetAnimatorStateInfo>("GetAnimatorStateInfo")
      .Add<MVUINew::SetSkeletonAnimationByAnimationName>("SetSkeletonAnimationByAnimationName", "", nullptr);

  operations.Add<MVUINew::ReplayAllParticle>("ReplayAllParticle")
      .Add<MVUINew::ReplayAllSkeletonAnimation>("ReplayAllSkeletonAnimation")
      .Add<MVUINew::ReplayAllAnimation>("ReplayAllAnimation")
      .Add<MVUINew::ReplayAllEffect>("ReplayAllEffect")
      .Add<MVUINew::SetParticleProgress>("SetParticleProgress")
      .Add<MVUINew::RenderParticleAsUI>("RenderParticleAsUI")
      .Add<MVUINew::AdaptEffectLayer>("AdaptEffectLayer")
      .Add<MVUINew::AdaptEffectChildrenOffsetOrder>("AdaptEffectChildrenOffsetOrder")
      .Add<MVUINew::LoadWeakLoad>("LoadWeakLoad", "");
}

void DescribeModelOperations(ScriptOperations& operations) {
  operations.Add<MVUINew::AdaptModelTrans>("AdaptModelTrans")
      .Add<MVUINew::AdjustSketch>("AdjustSketch")
      .Add<MVUINew::AdjustModel>("AdjustModel", nullptr)
      .Add<MVUINew::SetCanRotate>("SetCanRotate");

  // The three forms of `RenderModelToImage` take one, two and three nodes, so here the number of
  // arguments tells them apart. None has a default, because with one a short call would fit two
  // forms.
  operations.Add<MVUINew::LoadModelRenderTexture>("LoadModelRenderTexture")
      .Add<Engine::Pick<Node*(Node*)>(&MVUINew::RenderModelToImage)>("RenderModelToImage")
      .Add<Engine::Pick<Node*(Node*, Node*)>(&MVUINew::RenderModelToImage)>("RenderModelToImage")
      .Add<Engine::Pick<Node*(Node*, Node*, Node*)>(&MVUINew::RenderModelToImage)>("RenderModelToImage")
      .Add<MVUINew::AdjustTextureByPoint>("AdjustTextureByPoint")
      .Add<MVUINew::CreateRenderTextureRoot>("CreateRenderTextureRoot", "", -1)
      .Add<MVUINew::RenderSceneToImage>("RenderSceneToImage", nullptr)
      .Add<MVUINew::RenderSceneToImageAtLayer>("RenderSceneToImageAtLayer", false);
}

void DescribeCameraOperations(ScriptOperations& operations) {
  operations.Add<MVUINew::GetRayCastPoint>("GetRayCastPoint")
      .Add<MVUINew::GetRayCastLocalPoint>("GetRayCastLocalPoint")
      .Add<MVUINew::GetRaycastHitList>("GetRaycastHitList")
      .Add<MVUINew::GetRaycastHitListNonAlloc>("GetRaycastHitListNonAlloc")
      .Add<MVUINew::GetRayCastHitListVector>("GetRayCastHitListVector")
      .Add<MVUINew::UpdateSceneCameraPosition>("UpdateSceneCameraPosition");

  // Both forms of `UIFollowTarget` take five arguments and differ only in the third, a number or a
  // node. Their nodes and cameras are references, not pointers as in `SetMaterial`, so the
  // functions themselves have no null case.
  operations.Add<MVUINew::SetEqualScreenPosition>("SetEqualScreenPosition")
      .Add<MVUINew::SetEqualScreenView>("SetEqualScreenView")
      .Add<Engine::Pick<void(Node&, Node&, float, Camera&, Camera&)>(&MVUINew::UIFollowTarget)>("UIFollowTarget")
      .Add<Engine::Pick<void(Node&, Node&, Node&, Camera&, Camera&)>(&MVUINew::UIFollowTarget)>("UIFollowTarget")
      .Add<MVUINew::UpdateObjectsScreenPos>("UpdateObjectsScreenPos", nullptr)
      .Add<MVUINew::UpdateBattleAvatarPosition>("UpdateBattleAvatarPosition")
      .Add<MVUINew::SetWorldMarchRoadUITransFollowPos>("SetWorldMarchRoadUITransFollowPos");
}

}  // namespace

// A new group takes effect only when it is called from here. Forms that share a name are added
// within one chain, so no shared name depends on the order of these five calls.
void DescribeSceneOperations(ScriptOperations& operations) {
  DescribeMaterialOperations(operations);
  DescribeDrawingOperations(operations);
  DescribeEffectOperations(operations);
  DescribeModelOperations(operations);
  DescribeCameraOperations(operations);
}

}  // namespace UiFacade
