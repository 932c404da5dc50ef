/*
 * Hands out places in the layer that all UI models share, so that no two of them stand at the same
 * offset. A model's index in one shared list decides its offset, which is found by searching the
 * list and not stored anywhere else. Registering fills a gap or extends the list and then moves
 * the model; unregistering leaves a gap.
 */
#include "ui/widgets/pictures/MVModelManager.h"

#include <algorithm>

#include "engine/device/Log.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Node.h"
#include "engine/values/Format.h"

namespace {

constexpr int32_t kModelSpacing = 3000;

struct ModelRegister {
  std::vector<Engine::Ref<Engine::Node>> models;  // by index, from 1; a free index holds none
};

std::vector<Engine::Ref<Engine::Node>>& RegisteredModels() {
  return Engine::FreshState<ModelRegister>().models;
}

// For no model it finds the first free index.
auto FindRegisteredModel(Engine::Node* model) {
  return std::find(RegisteredModels().begin(), RegisteredModels().end(), model);
}

}  // namespace

void MVModelManager::RegisterModel(Engine::Node* model_trans) {
  // AdjustModelPos adds to the position, so a model that is already listed must not get there
  // again.
  if (!model_trans || GetModelOffSet(model_trans) != 0) return;
  if (const auto free = FindRegisteredModel(nullptr); free != RegisteredModels().end()) {
    *free = model_trans;
  } else {
    RegisteredModels().emplace_back(model_trans);
  }
  AdjustModelPos(model_trans);
}

void MVModelManager::UnRegisterModel(Engine::Node* model_trans) {
  // Erasing the entry would lower the indices after it, and those models would no longer stand
  // where their offsets say.
  if (const auto model = FindRegisteredModel(model_trans); model != RegisteredModels().end()) *model = nullptr;
}

void MVModelManager::AdjustModelPos(Engine::Node* model_trans) {
  const auto offset = static_cast<float>(GetModelOffSet(model_trans));
  if (model_trans) model_trans->SetLocalPosition(model_trans->LocalPosition() + Engine::Vector3(offset, offset));
}

int32_t MVModelManager::GetModelOffSet(Engine::Node* model_trans) {
  const auto model = FindRegisteredModel(model_trans);
  // Null has to be ruled out, as it would match a free index.
  if (!model_trans || model == RegisteredModels().end()) return 0;
  // The first entry gives 3000 and the third 9000, so 0 is left to mean "not registered".
  return static_cast<int32_t>(model - RegisteredModels().begin() + 1) * kModelSpacing;
}

int32_t MVModelManager::model_count() {
  return static_cast<int32_t>(std::ranges::count_if(RegisteredModels(), [](Engine::Node* model) { return model; }));
}

void MVModelManager::PrintModelCount() {
  Engine::Log::Error(Engine::Format("当前场景中的Model: {0}", model_count()));
}
