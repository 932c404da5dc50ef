#pragma once

// A widget that carries values for a preview in an editor. Most have nothing to do with them while the game runs.
class MVUIEditorInterface {
 public:
  // Shows the values that an editor has stored for a preview. While the game runs most widgets do nothing here.
  virtual void UseEditorValue() {}

 protected:
  ~MVUIEditorInterface() = default;
};
