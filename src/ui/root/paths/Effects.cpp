/*
 * Scales particle effects and hands their materials the world rectangle to draw in. For a node,
 * ClipperAbove finds the mask or panel that counts, its area is computed, and ClipRenderers writes
 * that to the active renderers below the node. MVUINew works with a RectangleMask and MVUI with a
 * KitPanel, but both produce the same order of min x, min y, max x, max y. The Clip functions skip
 * the search and take materials and clipper from the caller.
 */
#include "ui/root/paths/Effects.h"

#include <optional>

#include "engine/canvas/RectangleMask.h"
#include "engine/device/Screen.h"
#include "engine/kit/KitPanel.h"
#include "engine/kit/KitRoot.h"
#include "engine/media/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/scene/NodeRectangle.h"
#include "ui/root/RootWidgets.h"
#include "ui/root/paths/Subtree.h"

using Engine::Material;
using Engine::Node;
using Engine::Ref;
using Engine::Vector4;

namespace {

void ClipMaterials(const std::vector<Ref<Material>>& materials, Vector4 area) {
  for (Material* material : materials) {
    // A list of materials may have empty places.
    if (!material) continue;
    material->EnableKeyword("_PARTICILE_CLIP");
    material->SetVector("_Area", area);
  }
}

void ClipRenderers(const Node& node, Vector4 area) {
  // Works on each renderer's own materials. Renderers that are inactive now are not reached, so
  // they need another call once they are shown.
  UiRoot::ForEach<Engine::Renderer>(node, UiRoot::Scope::Active,
                                    [&](auto& renderer) { ClipMaterials(renderer.OwnMaterials(), area); });
}

// The nearest one on an active node, from this node upward, that passes the test.
template <class Clipper, class Test>
Clipper* ClipperAbove(const Node& node, const Test& clips) {
  // The first search may find a clipper on the node itself. The later ones start at a clipper that
  // failed the test and have to pass over its node, or the loop would find the same one forever.
  Clipper* clipper = node.GetAbove<Clipper>();
  while (clipper && !clips(*clipper)) clipper = clipper->GetNode().template GetAbove<Clipper>(false, true);
  return clipper;
}

// Logs what is missing and returns nullopt, so that callers can leave the materials as they were
// instead of writing an area of zeros.
std::optional<Vector4> AreaOfPanel(const Engine::KitPanel* panel) {
  const Engine::KitRoot* root = panel ? Engine::KitRoot::Of(&panel->GetNode()) : nullptr;
  if (!root) {
    MVUI::ReportError(panel ? "CalcClipArea UIRoot null" : "CalcClipArea panel null");
    return std::nullopt;
  }
  const Engine::Screen& screen = Engine::Screen::current;
  // Without the casts this would be an integer division, and 1920 by 1080 would give 1.
  const float aspect = static_cast<float>(screen.width) / static_cast<float>(screen.height);
  // World units for one unit of the panel, in a view 2 high and 2 * aspect wide. The smaller ratio
  // wins, so the manual size fits both ways: at 1920 by 1080 with a manual size of 1280 by 960,
  // the width gives 0.0028 and the height 0.0021, which is taken.
  const float unit =
      std::min(2 * aspect / static_cast<float>(root->ManualWidth()), 2 / static_cast<float>(root->ManualHeight()));
  const Vector4 region = panel->FinalRegion();
  const Engine::Vector3 at = panel->GetNode().Position();
  // The region holds its centre in x and y and its size in z and w. With a unit of 0.0025, a panel
  // at x = 1 and a region of centre 0 and width 400, x runs from 0.5 to 1.5.
  return Vector4{at.x + (region.x - region.z / 2) * unit, at.y + (region.y - region.w / 2) * unit,
                 at.x + (region.x + region.z / 2) * unit, at.y + (region.y + region.w / 2) * unit};
}

}  // namespace

void UiRoot::ScaleActiveParticles(Node& node, float ratio) {
  ForEach<Engine::ParticleSystem>(node, Scope::Active, [&](auto& particles) { particles.Scale(ratio); });
}

void UiRoot::ClipToMaskAbove(Node& node) {
  auto* mask = ClipperAbove<Engine::RectangleMask>(node, [](const auto& found) { return found.IsEnabled(); });
  if (!mask) return;
  ClipRenderers(node, MVUINew::CalcClipArea(mask));
  // The materials have their area by now; this also registers the node with its mask at the root
  // widgets.
  RootWidgets::Current().AddEffectToClip(mask->GetNode(), node);
}

void UiRoot::ClipToPanelAbove(Node& node) {
  const auto isSoft = [](const Engine::KitPanel& panel) { return panel.Clipping() == Engine::KitClipping::Soft; };
  const auto* panel = ClipperAbove<Engine::KitPanel>(node, isSoft);
  // AreaOfPanel is only asked when a panel was found, so a node outside of soft panels logs no
  // error.
  if (const std::optional<Vector4> area = panel ? AreaOfPanel(panel) : std::nullopt) ClipRenderers(node, *area);
}

void MVUINew::Clip(const std::vector<Ref<Material>>& materials, Engine::RectangleMask* mask) {
  if (mask) ClipMaterials(materials, CalcClipArea(mask));
}

Vector4 MVUINew::CalcClipArea(Engine::RectangleMask* mask) {
  if (!mask) return {};
  const std::array<Engine::Vector3, 4> corners = Engine::NodeRectangle::Of(mask->GetNode()).WorldCorners();
  // Corners 0 and 2 are opposite ones, lower left and upper right, which is enough for a mask that
  // isn't rotated.
  return {corners[0].x, corners[0].y, corners[2].x, corners[2].y};
}

void MVUI::Clip(const std::vector<Ref<Material>>& materials, Engine::KitPanel* panel) {
  if (const std::optional<Vector4> area = AreaOfPanel(panel)) ClipMaterials(materials, *area);
}

Vector4 MVUI::CalcClipArea(Engine::KitPanel* panel) {
  return AreaOfPanel(panel).value_or(Vector4());
}
