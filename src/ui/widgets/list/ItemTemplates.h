#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "ui/widgets/pool/MVUIPool.h"

// An entry of a list's preview: so many items of that template.
struct EditorItem {
  std::string name;
  int32_t num = 0;

  static void Describe(Engine::TypeInfo<EditorItem>& type);
};

namespace Widgets {

enum class UnknownChild : bool { IsFirst, IsSkipped };  // what a number out of range means

// "2:3,1" is three of the panel's second child and one of its first; the empty text is one of each child. Malformed
// entries are skipped, with a line in the log.
std::vector<EditorItem> ReadEditorItems(std::string_view config, const Engine::Node& panel,
                                        UnknownChild unknown = UnknownChild::IsFirst);

// The pool of a list with its templates: the children of the list's panel, and those that it loads when an item names
// one that is missing.
class ItemTemplates {
 public:
  explicit ItemTemplates(std::string_view logTag) : m_logTag(logTag) {}

  bool IsReady() const { return m_isReady; }
  void Init(Engine::Node& panel, bool hidesByMoving);
  // Hides all that the pool holds. Templates that could not be had are tried, and reported, once more.
  void BeginRefresh(bool hidesByMoving);

  // Null when there is none. With a prefix, one that is missing is loaded from the items of the view around the panel.
  Engine::Node* Find(const std::string& name, std::string_view itemPrefix);
  // For a name that was found. The node is active and unscaled.
  Engine::Node* Take(const std::string& name, MVUIPool::Hash hash = {});
  bool HasSpare(const std::string& name) const { return m_pool.HasUsableObj(name); }
  bool HasSpareOf(const std::string& name, std::string_view hash) const { return m_pool.HasUsableObj(name, hash); }
  // A node whose template is gone is destroyed.
  void GiveBack(const std::string& name, Engine::Node& node, MVUIPool::Hash hash = {});

 private:
  Engine::Node* LoadItem(const std::string& name, std::string_view itemPrefix);

  std::string_view m_logTag;
  MVUIPool m_pool;
  bool m_isReady = false;
  std::string m_viewName;
  std::unordered_set<std::string> m_failed;
};

}  // namespace Widgets
