#pragma once

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Fills a panel with the identifiers of the device. The panel has the children "close_btn" and "id_1" to "id_4"; the
// fifth label is a copy of the fourth.
class ShowIDFA final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<ShowIDFA>& type);

  void OnCloseBtn();

  void OnCreated() override;
  void OnStart() override;

 private:
  Engine::Ref<Engine::Node> id_1, id_2, id_3, id_4, id_5, close_btn;
};
