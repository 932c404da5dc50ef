#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Node.h"
#include "startup/windows/BaseView.h"
#include "ui/root/windows/WindowCache.h"
#include "ui/widgets/older/TransContainer.h"

namespace Engine {
class Texture;
}

// What the views of all native windows share: finding nodes by name, and the conventions of their templates.
class WindowBaseView : public BaseView, public CountedView {
 public:
  // The folder of built-in textures that LoadTexture looks into.
  static inline std::string TEXTURE_PATH = "test_texture/";

  void view_init(const Engine::Table&) override {}
  void view_uninit(const Engine::Table&) override {}
  Engine::Routine view_open(Engine::Table) override { co_return; }
  Engine::Routine view_close(Engine::Table) override { co_return; }
  // Has no effect.
  Engine::Routine view_set_adv_info(Engine::Table) { co_return; }
  // Opens the shop for gems.
  void view_gem_btn(const Engine::Table& param);
  // Opens the window anew when it shows an advertisement.
  void view_refresh_adv_window(const Engine::Table& param);
  // Has no effect.
  void SetCamera() {}
  // Has no effect.
  void SetAdvItemValue() {}

  // How many nodes the window had when it was last closed.
  int32_t TotalNodeCount() const override { return m_total_node; }

  // Conventions of templates that are made of the older kit's widgets.

  // Gives the window its background picture, in each node "bg" below a "window_bg_root".
  void SetBackground();
  // Gives all frames of the window their picture.
  void SetFrameFrontBg();
  void AddSlide();          // gives each slider the foreground and background that are named so
  void TransformSPToTex();  // replaces atlas sprites with textures of the same name
  void SetTexture();        // loads the pictures of all texture widgets again, but the background
  // nil when there is none of that name.
  Engine::Texture* LoadTexture(std::string_view sp_name) const;
  // Has no effect on the window.
  void SetGems();

  void OnEnabled() override;
  void OnDisabled() override;

  static void Describe(Engine::TypeInfo<WindowBaseView>& type);

 protected:
  // Each segment of the path is the nearest node of that name, at any depth. A node that the template lacks gets one
  // error line, and the setters then do nothing.
  Engine::Node* FindNode(std::string_view path);
  void SetLabel(std::string_view path, const std::string& text);
  void SetShown(std::string_view path, bool isShown);  // showing reaches all below the node
  void ReportMissing(std::string_view kind, std::string_view name);

  TransContainer m_ui_container;
  int32_t m_window_depth = 0;

 private:
  Engine::Ref<Engine::Node> m_trans, m_camera_obj;
  std::vector<Engine::Ref<Engine::Node>> m_gem_tran_list;
  std::string m_item_path = "prefab/ui/ui_use_item/";
  int32_t m_total_node = 0;
  std::set<std::string> m_reportedMissing;
};
