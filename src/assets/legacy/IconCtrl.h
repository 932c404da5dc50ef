#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/kit/KitPicture.h"
#include "engine/scene/Node.h"
#include "engine/values/TypeInfoFwd.h"

namespace Assets {

// The nodes that were given one texture.
struct IconUsers {
  std::vector<Engine::Ref<Engine::Node>> nodes;

  static void Describe(Engine::TypeInfo<IconUsers>& type);
};

}  // namespace Assets

// Puts icons onto the texture widgets of the older UI. An icon is a built-in texture below "texture/", or the texture
// of its own bundle in "dyn_resource_icon", which is then called "dyn_" + its name. Up to 70 stay pooled, and none is
// released while an active node shows it. A node whose icon is still being downloaded gets a DynamicLoadIcon.
class IconCtrl {
 public:
  using UserList = std::shared_ptr<Assets::IconUsers>;

  // The folder of the built-in icons.
  static inline std::string TEXTURE_PATH = "texture/";
  // What the names of downloaded icons begin with.
  static inline std::string s_dyn_prefix = "dyn_";
  // How many icons stay loaded; more only while nodes show them. Read once, at the first icon.
  static inline int32_t s_icon_pool_size = 70;
  static inline Engine::Ref<Engine::Texture> texture;  // the one that the last LoadIcon placed

  // Releases all icons, even those that are shown.
  static void Init() { UnInit(); }
  // Releases all icons, even those that are shown.
  static void UnInit();

  // Shows an icon on the node. True when that is done now; else the node waits for the download, if there is such an
  // icon. A default icon leaves it waiting for its real one.
  static bool LoadIcon(Engine::Node* obj, std::string_view sp_name, bool is_default);
  // The built-in icon of that name, or null.
  static Engine::Texture* LoadTexture(std::string_view sp_name);
  // "dyn_" before the name.
  static std::string GetDynTextureName(std::string_view sp_name) { return s_dyn_prefix + std::string(sp_name); }
  // Sets `texture`.
  static void SetTexture(Engine::Texture* tex) { texture = tex; }

  // Whether no active node shows the icon. Inactive ones lose it.
  static bool CanRemoveIconTexture(const std::string& cur_key, Engine::Texture* obj);
  // Releases an icon. The pool calls it.
  static void RemoveIconTexture(const std::string& cur_key, Engine::Texture* obj);

  // An empty list of nodes, if possible one that was given back.
  static UserList GetBetterList();
  // Gives a list of GetBetterList back.
  static void DelBetterList(UserList list);

  static void Describe(Engine::TypeInfo<IconCtrl>& type);
};

// Waits on a node for the download of its icon, places and sizes the icon, and removes itself.
class DynamicLoadIcon final : public Engine::Component {
 public:
  static constexpr const char* m_pkg_name = "dyn_resource_icon";

  // Waits for that icon from now on, and forgets how the last one was to be sized, but for SetIconRelativeSize.
  void SetIcon(std::string_view icon_name);
  // Gives the waiting up.
  void StopSetIcon();
  // Places the icon if it has come. It is called ten times a second.
  void CheckLoadIcon();
  // Calls RealDelayLoadIcon in 0.2 s.
  void DelayLoadIcon() { CallLater("RealDelayLoadIcon", 0.2); }
  // Places the icon if it has come, or else waits on.
  void RealDelayLoadIcon();

  // The icon will get that long a longer side. Of several wishes for its size the first of these methods counts.
  void SetIconLimitSize(float size) { m_icon_size = size; }
  // The icon will be so many times as large as its texture.
  void SetIconRelativeSize(float size) { m_icon_relative_size = size; }
  // The icon will be as large as its texture.
  void SetPixelPerfect() { m_pixel_perfect = true; }

  void CacheTexInfo();  // gives the widget the waiting look, and remembers its own

  std::string m_icon_name;
  float m_icon_size = -1, m_icon_relative_size = -1;
  bool m_pixel_perfect = false;

  static void Describe(Engine::TypeInfo<DynamicLoadIcon>& type);

 private:
  void RestoreLook();

  bool m_has_init = false;  // the widget has the waiting look
  Engine::Vector4 m_size;   // its own border
  Engine::KitDrawType m_tex_type = Engine::KitDrawType::Simple;
};
