/*
 * Turns the graphics of a canvas and the widgets of a kit panel into batches, in the order their
 * owner lists them. For each one it works out alpha, clip and material, skips what is invisible,
 * and adds the mesh with its world matrix. Right after the label being edited it adds the
 * selection or the caret, so that these lie over the text but under whatever follows.
 */
#include "desktop/drawing/CanvasBatches.h"

#include <algorithm>
#include <cmath>

#include "desktop/drawing/BatchList.h"
#include "engine/canvas/Canvas.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/CanvasPart.h"
#include "engine/controls/InputField.h"
#include "engine/device/Clock.h"
#include "engine/kit/KitInput.h"
#include "engine/kit/KitLabel.h"
#include "engine/kit/KitPanel.h"

namespace Desktop {
namespace {

// What is selected in a label, in units of its laid-out text. Without a selection both ends are the caret.
struct Selection {
  int32_t anchor, caret;
};

void AddSelection(const Engine::TextGenerator& text, Selection selection, const Look& look,
                  const Engine::Matrix4& toWorld, Engine::Colour caretColour, BatchList& list) {
  constexpr Engine::Colour32 kSelectionColour(100, 160, 255, 110);
  constexpr float kCaretWidth = 2;
  if (text.Lines().empty() || text.Characters().empty()) return;
  // The caret may stand behind the last visible character, so VisibleCount itself is allowed, and
  // Characters needs an entry there.
  const auto inside = [&](int32_t unit) { return std::clamp(unit, 0, text.VisibleCount()); };
  const auto box = [&](int32_t unit) {
    const size_t lineIndex = std::min(static_cast<size_t>(text.LineOf(unit)), text.Lines().size() - 1);
    const Engine::TextGenerator::Line& line = text.Lines()[lineIndex];
    const Engine::TextGenerator::Character& character = text.Characters()[static_cast<size_t>(unit)];
    // The rectangle starts at the bottom of the line, as y points up and top is its upper edge.
    return Engine::Rectangle{character.x, line.top - line.height, character.width, line.height};
  };
  const int32_t end = inside(std::max(selection.anchor, selection.caret));
  // The ends may come in either order: anchor 7 and caret 3 mark the units 3 to 6. Equal ends mark
  // nothing.
  for (int32_t unit = inside(std::min(selection.anchor, selection.caret)); unit < end; ++unit) {
    list.AddRectangle(look, box(unit), toWorld, kSelectionColour);
  }
  // The caret shows for the first 0.6 of each second: at 5.2 it is on, at 5.7 off.
  const bool blinksOn = std::fmod(Engine::Clock::AwakeTime(), 1.0) < 0.6;
  if (selection.anchor != selection.caret || !blinksOn) return;
  Engine::Rectangle caret = box(inside(selection.caret));
  caret.width = kCaretWidth;
  list.AddRectangle(look, caret, toWorld, caretColour);
}

void AddSelection(const Engine::InputField& field, const Look& look, BatchList& list) {
  Engine::Text& label = *field.Label();
  const float unit = 1 / label.PixelsPerUnit();
  // The text is laid out in pixels, the node measures in units. With 2 pixels per unit the boxes
  // shrink to half.
  const Engine::Matrix4 toWorld = label.GetNode().WorldMatrix() * Engine::Matrix4::Transform({}, {}, {unit, unit, 1});
  // The field counts from the start of its whole text, the label from the first character shown.
  // If that is 10, a caret at 12 is at 2 in the label.
  const Selection selection{field.Anchor() - field.FirstShown(), field.Caret() - field.FirstShown()};
  AddSelection(label.LaidOut(), selection, look, toWorld, label.GetColour(), list);
}

// Siblings follow each other, so the alpha of their parent's groups is computed once for all of them.
class GroupAlphas {
 public:
  float Of(const Engine::Node& node) {
    // A node with a group of its own has an alpha its siblings don't share, and a root has no
    // parent to look up, so both are computed directly and leave the stored value alone.
    if (Engine::PartOf(node, &Engine::CanvasParts::group) || !node.Parent()) return Engine::CanvasGroup::AlphaOf(node);
    // Only the last parent is remembered. The value goes stale when a group changes, so an
    // instance should live no longer than one pass over a canvas, as in AddCanvas.
    if (node.Parent() != m_parent) {
      m_parent = node.Parent();
      m_alpha = Engine::CanvasGroup::AlphaOf(*m_parent);
    }
    return m_alpha;
  }

 private:
  const Engine::Node* m_parent = nullptr;
  float m_alpha = 1;
};

// The edges fade as those of the nearest panel that clips.
Clip ClipOf(const Engine::KitPanel& panel) {
  const std::optional<Engine::Rectangle> region = panel.VisibleRegion();
  if (!region) return {};
  const Engine::KitPanel* clipping = &panel;
  // A panel without clipping of its own can still have a region, so the search for the softness
  // climbs until a panel clips or none is left. The region stays in the space of the panel that
  // was asked.
  while (clipping && clipping->Clipping() == Engine::KitClipping::None)
    clipping = Engine::KitPanel::Of(clipping->GetNode().Parent());
  const bool isSoft = clipping && clipping->Clipping() == Engine::KitClipping::Soft;
  return {&panel.GetNode(), *region, isSoft ? clipping->ClipSoftness() : Engine::Vector2()};
}

}  // namespace

void AddCanvas(Engine::Canvas& canvas, BatchList& list, const Engine::Material* replacement) {
  const Engine::Node& root = canvas.Root().GetNode();
  const Engine::InputField* field = Engine::InputField::Focused();
  const Engine::Graphic* editedLabel = field ? field->Label() : nullptr;
  GroupAlphas groups;
  for (const Engine::Graphic* graphic : canvas.Graphics()) {
    const Engine::Node& node = graphic->GetNode();
    const float alpha = graphic->CanvasAlpha() * groups.Of(node);
    // Written as a negation so that an alpha that is not a number is skipped as well.
    if (!(alpha > 0) || graphic->IsCulled()) continue;
    Look look{.texture = graphic->MainTexture(), .material = replacement ? replacement : graphic->GetMaterial()};
    if (graphic->IsClipped()) look.clip = {&root, graphic->Clip(), graphic->ClipSoftness()};
    list.AddMesh(look, graphic->GetMesh(), node.WorldMatrix(), alpha);
    // The selection takes the clip of its label, so it is cut off at the same mask. It sets no
    // texture, because its boxes are plain colour.
    if (graphic == editedLabel) AddSelection(*field, {.material = replacement, .clip = look.clip}, list);
  }
}

void AddKitPanel(const Engine::KitPanel& panel, BatchList& list, const Engine::Material* replacement) {
  const float alpha = panel.FinalAlpha();
  if (!(alpha > 0)) return;
  const Clip clip = ClipOf(panel);
  const Engine::KitInput* input = Engine::KitInput::Edited();
  // One builder serves all widgets. That works because AddMesh copies the vertices into the list
  // before the next Clear.
  Engine::MeshBuilder mesh;
  for (Engine::KitWidget* widget : panel.Widgets()) {
    mesh.Clear();
    widget->BuildMesh(mesh);
    const Look look{
        .texture = widget->GetTexture(), .material = replacement ? replacement : widget->DrawnMaterial(), .clip = clip};
    const Engine::Matrix4& toWorld = widget->GetNode().WorldMatrix();
    list.AddMesh(look, mesh, toWorld, alpha);
    if (input && widget == input->Label()) {
      const int32_t first = input->FirstShown();
      // As for the input field, positions in the whole text become positions in the part shown.
      // The label's matrix is used without a change of scale here.
      const Selection selection{input->Text().Anchor() - first, input->Text().Caret() - first};
      AddSelection(input->Label()->LaidOut(), selection, {.material = replacement, .clip = clip}, toWorld,
                   widget->GetColour(), list);
    }
  }
}

}  // namespace Desktop
