/*
 * Finds icon textures, keeps them in a pool and shows them on nodes, while a second table lists
 * the nodes that use each texture. LoadIcon asks FindIcon for the texture and passes it to
 * PlaceIcon, which records the node as a user before it pools and shows the texture.
 * CanRemoveIconTexture reads that table to decide whether the pool may let an icon go, and
 * RemoveIconTexture then drops the users and unloads it. If the icon must be downloaded first, a
 * DynamicLoadIcon on the node polls for it and calls LoadIcon again. The table goes by the
 * texture's own name, so a texture must have its final name before it is placed.
 */
#include "assets/legacy/IconCtrl.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "assets/AssetsUi.h"
#include "assets/bundles/CloseBundle.h"
#include "assets/files/AssetNames.h"
#include "assets/legacy/ResourceManager.h"
#include "assets/update/AssetUpdateManager.h"
#include "base/containers/ObjectPool.h"
#include "base/runtime/Debuger.h"
#include "core/files/CrashSink.h"
#include "core/settings/Const.h"
#include "engine/content/Bundle.h"
#include "engine/content/Resources.h"
#include "engine/device/Guarded.h"
#include "engine/render/Texture.h"
#include "engine/scene/FreshState.h"
#include "engine/scene/Scene.h"
#include "telemetry/UDPSender.h"

using Engine::KitTexture;
using Engine::Node;
using Engine::Texture;

namespace {

using IconPool = ObjectPool<std::string, Engine::Ref<Texture>>;

struct IconState {
  std::optional<IconPool> s_texture_pool;                           // by the textures' names
  Engine::Dictionary<std::string, IconCtrl::UserList> s_tran_list;  // likewise
  std::vector<IconCtrl::UserList> s_free_list;
};

IconState& Icons() {
  return Engine::FreshState<IconState>();
}

// The pool is made on first use with both hooks set, so no icon enters it without them. UnInit
// empties the pool but keeps it, and with it the size it was made with.
IconPool& PooledIcons() {
  std::optional<IconPool>& pool = Icons().s_texture_pool;
  if (!pool) {
    pool.emplace(IconCtrl::s_icon_pool_size);
    pool->HandleRemove = &IconCtrl::RemoveIconTexture;
    pool->CanRemove = &IconCtrl::CanRemoveIconTexture;
  }
  return *pool;
}

std::string IconBundleName(std::string_view icon) {
  return std::string(icon).append(Assets::kBundleExtension);
}

// The list is given back before its entry is removed, because `users` points into the table.
void DropIconUsers(const std::string& key) {
  if (const IconCtrl::UserList* users = Icons().s_tran_list.Find(key)) IconCtrl::DelBetterList(*users);
  Icons().s_tran_list.Remove(key);
}

void AddIconUser(const std::string& key, Node& node) {
  // A new entry starts without a list and gets one here. The node is taken out before it is added,
  // so it is listed once however often it gets the icon, and nodes that are gone are swept out on
  // the way.
  IconCtrl::UserList& users = Icons().s_tran_list[key];
  if (!users) users = IconCtrl::GetBetterList();
  std::erase_if(users->nodes, [&](const Node* user) { return !user || user == &node; });
  users->nodes.push_back(&node);
}

void RemoveIconUser(const std::string& key, const Node& node) {
  const IconCtrl::UserList* users = Icons().s_tran_list.Find(key);
  if (!users) return;
  std::erase_if((*users)->nodes, [&](const Node* user) { return user == &node; });
  // The last user takes the list with it, but the texture stays in the pool for the next node.
  if ((*users)->nodes.empty()) DropIconUsers(key);
}

// The bundle is closed again at once; the texture stays.
Texture* LoadDownloadedIcon(const std::string& icon) {
  Engine::Bundle* bundle = ResourceManager::LoadAssetBundleFormLocal(DynamicLoadIcon::m_pkg_name, IconBundleName(icon));
  if (!bundle) {
    CrashSink::Current().ReportException("Asset Error", "IconCtl:" + icon + " is null", {});
    AssetUpdateManager::AssetReDownload(DynamicLoadIcon::m_pkg_name, IconBundleName(icon));
    return nullptr;
  }
  auto* texture = Engine::Guarded<Texture*>(nullptr, [&] { return bundle->Load<Texture>(icon); });
  if (texture) {
    // The bundle knows the texture as "hero", say, but the pool and the user table need
    // "dyn_hero". PlaceIcon takes its key from the name, so without this step FindIcon would miss
    // the pooled texture and open the bundle again.
    texture->SetName(IconCtrl::GetDynTextureName(icon));
  } else {
    Engine::Log::Error("[LoadIcon]assetbundle error:" + icon);
    UDPSender::sendMessageOnlyDeviceid("[LoadIcon]assetbundle error:" + icon);
  }
  Assets::CloseBundle(bundle, Assets::BundleAssets::Keep);
  return texture;
}

// Nothing when the node has to wait for a download; null when there is no such icon.
std::optional<Texture*> FindIcon(const std::string& icon) {
  // The order decides which texture wins: a built-in one if local icons are on, then a pooled
  // download, and then what the update manager lists. An icon that isn't listed is looked up by
  // its bare name, first in the pool and then among the built-in ones.
  if (Texture* builtIn = Const::IS_LOCAL_ICON ? IconCtrl::LoadTexture(icon) : nullptr) return builtIn;
  if (Texture* pooled = PooledIcons()[IconCtrl::GetDynTextureName(icon)]) return pooled;
  if (!AssetUpdateManager::HasAssetKey(DynamicLoadIcon::m_pkg_name, IconBundleName(icon))) {
    Texture* pooled = PooledIcons()[icon];
    return pooled ? pooled : IconCtrl::LoadTexture(icon);
  }
  if (!AssetUpdateManager::IsAssetDownloaded(DynamicLoadIcon::m_pkg_name, IconBundleName(icon))) return std::nullopt;
  return LoadDownloadedIcon(icon);
}

// The texture widget takes the place of a sprite that stood in for it.
void ReplaceSprite(const Node& node, KitTexture& widget) {
  auto* sprite = node.GetBelow<Engine::KitSprite>(true);
  if (!sprite) return;
  widget.SetDepth(sprite->Depth());
  widget.SetSize(sprite->Width(), sprite->Height());
  widget.SetColour(sprite->GetColour());
  Engine::DestroyNow(sprite);
}

void PlaceIcon(Node& node, Texture& texture, bool isPlain) {
  const std::string key = texture.Name();
  KitTexture& widget = *node.GetOrAdd<KitTexture>();
  const Texture* shown = widget.GetTexture();
  // The name alone is not enough: after UnInit a widget may still hold a texture of this name
  // while its users are forgotten, and then it has to be placed anew.
  const bool isShown = shown && shown->Name() == key && Icons().s_tran_list.Contains(key);
  if (shown && !isShown) RemoveIconUser(shown->Name(), node);
  // The node is recorded before the texture enters the pool, so that CanRemoveIconTexture finds it
  // as a user from the start.
  AddIconUser(key, node);
  const bool isPooled = PooledIcons()[key];
  if (isShown) return;

  // The node no longer counts as a user of the old texture, which the pool may release when
  // AddObject needs room. The widget therefore lets go of it first.
  widget.SetTexture(nullptr);
  if (!isPooled) PooledIcons().AddObject(key, &texture);
  ReplaceSprite(node, widget);
  widget.SetTexture(&texture);
  if (isPlain) widget.SetDrawType(Engine::KitDrawType::Simple);
}

}  // namespace

void IconCtrl::UnInit() {
  // Goes over the keys and not over the table, since DropIconUsers removes entries.
  for (const std::string& key : Icons().s_tran_list.Keys()) DropIconUsers(key);
  // Asks the optional itself, because PooledIcons would create a pool just to empty it.
  if (!Icons().s_texture_pool) return;
  for (const auto& [key, pooled] : PooledIcons().GetObjectHash()) Engine::Resources::Unload(pooled);
  PooledIcons().Clear();
}

bool IconCtrl::LoadIcon(Node* obj, std::string_view sp_name, bool is_default) {
  const std::string icon(sp_name);
  if (!obj) {
    Debuger::LogError("[Load Icon obj null]: " + icon);
    return false;
  }
  obj->GetOrAdd<KitTexture>();
  const Engine::Ref<DynamicLoadIcon> waiter = obj->Get<DynamicLoadIcon>();
  const std::optional<Texture*> found = FindIcon(icon);
  // Null while the node waits as well as when there is no such icon; only `found` tells the two
  // apart.
  texture = found.value_or(nullptr);
  // A waiter that is already there gets the new name, so a node doesn't collect several of them.
  if (!found) {
    (waiter ? waiter.Get() : obj->Add<DynamicLoadIcon>())->SetIcon(icon);
    return false;
  }
  // A real icon ends the waiting even if none was found, and the widget's own look is back before
  // the texture is placed. A default icon leaves the waiter running, to be replaced when the real
  // one comes.
  if (waiter && !is_default) waiter->StopSetIcon();
  if (*found) PlaceIcon(*obj, **found, is_default && !waiter);
  return *found;
}

Texture* IconCtrl::LoadTexture(std::string_view sp_name) {
  return Engine::Resources::Load<Texture>(TEXTURE_PATH + std::string(sp_name));
}

// This is more than a question: inactive nodes lose the texture and their place in the list even
// when the answer is false. With two active users and one inactive one, the inactive one is
// cleared, two stay listed and the icon is kept.
bool IconCtrl::CanRemoveIconTexture(const std::string& cur_key, Texture* obj) {
  if (!obj) {
    Debuger::LogError("error, remove obj is null");
    return false;
  }
  // These two keys are refused whoever uses them, so RemoveIconTexture puts them back into the
  // pool.
  if (cur_key == "1001-31" || cur_key == "1001-32") return false;
  const UserList* users = Icons().s_tran_list.Find(obj->Name());
  if (!users) return true;
  std::erase_if((*users)->nodes, [](const Node* user) {
    if (user && user->IsActive()) return false;
    if (auto* widget = user ? user->Get<KitTexture>() : nullptr) widget->SetTexture(nullptr);
    return true;
  });
  return (*users)->nodes.empty();
}

void IconCtrl::RemoveIconTexture(const std::string& cur_key, Texture* obj) {
  if (!obj) return;
  // An icon still in use goes back into the pool instead of being unloaded under the widgets that
  // show it.
  if (!CanRemoveIconTexture(cur_key, obj)) return PooledIcons().AddObject(cur_key, obj);
  DropIconUsers(obj->Name());
  Engine::Resources::Unload(obj);
}

IconCtrl::UserList IconCtrl::GetBetterList() {
  std::vector<UserList>& lists = Icons().s_free_list;
  if (lists.empty()) return std::make_shared<Assets::IconUsers>();
  UserList list = std::move(lists.front());
  lists.erase(lists.begin());
  return list;
}

void IconCtrl::DelBetterList(UserList list) {
  std::vector<UserList>& lists = Icons().s_free_list;
  // A list that was given back twice would later be handed out for two textures, which would then
  // share their users.
  if (!list || std::ranges::find(lists, list) != lists.end()) return;
  list->nodes.clear();
  lists.push_back(std::move(list));
}

void DynamicLoadIcon::SetIcon(std::string_view icon_name) {
  m_pixel_perfect = false;
  m_icon_size = -1;
  m_icon_name = icon_name;
  // Without this a second SetIcon would leave the earlier timer running beside the new one.
  CancelCalls();
  // Not inside this call: the caller says next how the icon is to be sized.
  CallLater("CheckLoadIcon", 0, 0.1);
}

// The component stays on the node with its timer off, and LoadIcon can start it again through
// SetIcon.
void DynamicLoadIcon::StopSetIcon() {
  CancelCalls();
  RestoreLook();
}

void DynamicLoadIcon::CheckLoadIcon() {
  if (!AssetUpdateManager::IsAssetDownloaded(m_pkg_name, IconBundleName(m_icon_name), false)) return;
  // The widget gets its own border and draw type back before the icon is placed and sized.
  RestoreLook();
  Node& node = GetNode();
  // Not a default icon, so LoadIcon finds this component as the waiter and stops its timer. The
  // component itself has to last until the size is set below.
  IconCtrl::LoadIcon(&node, m_icon_name, false);
  if (m_icon_size != -1) {
    AssetsUi::Current().AdjustToMaxSize(node, m_icon_size);
  } else if (m_icon_relative_size > 0) {
    AssetsUi::Current().SetObjAdaptTexture(node, m_icon_relative_size);
  } else if (m_pixel_perfect) {
    AssetsUi::Current().MakePixelPerfect(node);
  }
  Engine::DestroyNow(this);
}

void DynamicLoadIcon::RealDelayLoadIcon() {
  IconCtrl::LoadIcon(&GetNode(), m_icon_name, false);
}

void DynamicLoadIcon::CacheTexInfo() {
  auto* widget = GetNode().Get<KitTexture>();
  // A second call must not go further, or it would remember the waiting look as the widget's own.
  if (m_has_init || !widget) return;
  m_size = widget->Border();
  m_tex_type = widget->DrawType();
  widget->SetBorder({6, 6, 6, 6});
  widget->SetDrawType(Engine::KitDrawType::Waiting);
  m_has_init = true;
}

void DynamicLoadIcon::RestoreLook() {
  auto* widget = GetNode().Get<KitTexture>();
  // The flag is cleared even if the widget is gone, so a repeated call changes nothing.
  if (!std::exchange(m_has_init, false) || !widget) return;
  widget->SetBorder(m_size);
  widget->SetDrawType(m_tex_type);
}
