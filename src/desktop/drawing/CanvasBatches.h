#pragma once

namespace Engine {
class Canvas;
class KitPanel;
class Material;
}  // namespace Engine

namespace Desktop {

class BatchList;

// The graphics of a canvas that sorts itself, with group alpha and masks, and the caret of the field being edited. A
// replacement is used in place of their own materials.
void AddCanvas(Engine::Canvas& canvas, BatchList& list, const Engine::Material* replacement = nullptr);
// The same for the widgets of one panel of the older kit.
void AddKitPanel(const Engine::KitPanel& panel, BatchList& list, const Engine::Material* replacement = nullptr);

}  // namespace Desktop
