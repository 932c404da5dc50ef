#pragma once

// For components that want one call after all late updates of a frame: see MVUIManager::AddLastLateUpdate.
class ILoadLateUpdate {
 public:
  virtual ~ILoadLateUpdate() = default;
  virtual void OnLoadLateUpdate() = 0;
};
