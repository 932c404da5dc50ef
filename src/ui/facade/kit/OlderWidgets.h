#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "ui/legacy/scroll/MVViewport.h"
#include "ui/legacy/widgets/MVDrag.h"
#include "ui/legacy/widgets/MVReward.h"
#include "ui/root/paths/Rows.h"

namespace Engine {
class KitDraggableCamera;
}
class MVListView;
class MVScrollView;
class MVScrollView2;

// Operations that forward to the widgets of ui/legacy/.
namespace UiFacade {

void ClickGroupButton(Engine::Node& button);
void SetButtonsGrey(Engine::Node& node, bool isGrey);  // every active RestoreGrayColor of the subtree
// Both add their component when the node lacks it.
void MoveAlongCurve(Engine::Node& node, const std::vector<Engine::Vector3>& points, float duration,
                    Engine::Callback<void()> onEnd);
void CountOnLabel(Engine::Node& node, int32_t from, int32_t to, float scale, float duration);

void SetViewCamerasActive(Engine::Node& view, bool active);
Engine::KitDraggableCamera* FirstDraggableCamera(Engine::Node& node);

}  // namespace UiFacade

namespace MVUINew {

// Calls `left` or `right` after a swipe over the node to that side that was longer than `distance` pixels. The node
// needs an MVDrag and a collider.
inline constexpr On<&MVDrag::SetCallback> SetDragCallback;
// Greys out the older kit's buttons on and below the node and stops their taps, or brings both back. It acts on those
// with a RestoreGrayColor.
inline constexpr On<UiFacade::SetButtonsGrey> SetBtnGray;
// Moves the node along a curve through the world, bent by the points, within `duration` seconds, and then calls
// `onEnd`. Starting again ends the move before.
inline constexpr On<UiFacade::MoveAlongCurve> StartCurveMove;
// Counts on the node's text from one whole number up to another within `duration` seconds, while the node swells to
// `scale` and back. It can't count down: the text then stays as it is.
inline constexpr On<UiFacade::CountOnLabel> TweenLabel;

}  // namespace MVUINew

namespace MVUI {

inline constexpr On<&MVDrag::SetCallback, "SetDragCallback trans null"> SetDragCallback;
inline constexpr On<UiFacade::SetButtonsGrey, "SetBtnGray trans null"> SetBtnGray;
inline constexpr On<UiFacade::MoveAlongCurve, "StartCurveMove trans null"> StartCurveMove;
inline constexpr On<UiFacade::CountOnLabel, "TweenLabel trans null"> TweenLabel;

// A tab or button is chosen in the group on its parent.
void SetTab(Engine::Node* root, std::string_view path = {});
void SetTabSelf(Engine::Node* root, std::string_view path = {});  // leaves the flags below the tabs as they are
std::string GetTabActiveName(Engine::Node* root, std::string_view path = {});
inline constexpr At<UiFacade::ClickGroupButton, "SetButtonGroup trans null"> SetBtn;
inline constexpr At<&MVReward::UpdateView, "SetReward trans null"> SetReward;
inline constexpr At<&MVReward::GetDepth, "GetRewardDepth trans null"> GetRewardDepth;

inline constexpr On<UiFacade::SetViewCamerasActive, "HideOrShowView trans null"> HideOrShowView;
inline constexpr On<UiFacade::FirstDraggableCamera, "GetDraggableCamera trans null"> GetDraggableCamera;
// The viewport keeps its source camera when there is no node at (cameraRoot, cameraPath).
void SetMVViewPortRect(Engine::Node* cameraRoot, std::string_view cameraPath, Engine::Node* topLeft,
                       Engine::Node* bottomRight, Engine::Node* root, std::string_view path = {});
inline constexpr At<&MVViewport::UpdateCam, "trans null", "MVViewport component null"> UpdateViewPort;
// The drag relays on and below `root`, hidden ones too, move this view from now on. Null stands for its content.
void SetScrollViewDragCamera(MVScrollView& view, Engine::Node* root);
void SetScrollView2DragScrollView(MVScrollView2& view, Engine::Node* root);
int32_t GetMVListViewMaxIdxInScreen(const MVListView& list, Engine::Vector2 border);

}  // namespace MVUI
