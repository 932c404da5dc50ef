#pragma once

namespace Engine {
class Canvas;
class KitPanel;
}  // namespace Engine

namespace Desktop {

class BatchList;

// The graphics of a canvas that sorts itself, with group alpha and masks, and the caret of the field being edited.
void AddCanvas(Engine::Canvas& canvas, BatchList& list);
// The same for the widgets of one panel of the older kit.
void AddKitPanel(const Engine::KitPanel& panel, BatchList& list);

}  // namespace Desktop
