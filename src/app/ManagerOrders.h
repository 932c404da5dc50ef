#pragma once

#include "app/StepList.h"
#include "core/bus/BootOrders.h"

// In which order all managers of the game start and end. Managers rely on those that started before them, so a new one
// finds its place here.
class ManagerOrders : public BootOrders {
 public:
  static const StepList kInit, kUnInit, kManagerInit, kManagerUnInit;

  void Init() override { kInit.Run(); }
  void UnInit() override { kUnInit.Run(); }
  void ManagerInit() override { kManagerInit.Run(); }
  void ManagerUnInit() override { kManagerUnInit.Run(); }
};
