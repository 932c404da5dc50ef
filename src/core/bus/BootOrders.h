#pragma once

#include "engine/values/PluggedIn.h"

// In which order the managers of the whole game start and end.
class BootOrders : public Engine::PluggedIn<BootOrders> {
 public:
  virtual ~BootOrders() = default;
  virtual void Init() {}
  virtual void UnInit() {}
  virtual void ManagerInit() {}
  virtual void ManagerUnInit() {}
};
