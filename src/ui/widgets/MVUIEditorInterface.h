#pragma once

// A widget that carries values for a preview in an editor. Most have nothing to do with them while the game runs.
class MVUIEditorInterface {
 public:
  // Has no effect while the game runs.
  virtual void UseEditorValue() {}

 protected:
  ~MVUIEditorInterface() = default;
};
