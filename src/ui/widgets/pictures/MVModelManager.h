#pragma once

#include <cstdint>

#include "engine/values/TypeInfoFwd.h"

namespace Engine {
class Node;
}

// Keeps the models of all UI model views apart. They share one engine layer, so each is moved out of the others'
// pictures.
class MVModelManager {
 public:
  static void Describe(Engine::TypeInfo<MVModelManager>& type);

  // A new model gets the lowest free index from 1, and is moved by its offset.
  static void RegisterModel(Engine::Node* model_trans);
  static void UnRegisterModel(Engine::Node* model_trans);  // it is not moved back
  // Moves the model by its offset once more.
  static void AdjustModelPos(Engine::Node* model_trans);
  static int32_t GetModelOffSet(Engine::Node* model_trans);  // in x and y; 0 for a model that is not registered
  // How many models are registered.
  static int32_t model_count();
  // Writes the number of models into the log.
  static void PrintModelCount();
};
