/*
 * Keeps the list of what files can become and picks a kind by a file's extension and the class
 * asked for. The list starts with the basic kinds and grows through Add; its order decides between
 * kinds that share an extension. The path helpers below split off the extension and the folder.
 */
#include "engine/content/AssetKinds.h"

#include <algorithm>

#include "engine/content/BasicAssets.h"
#include "engine/values/ClassInfo.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

// Choose and Expecting return pointers into this vector, so they hold only until an Add makes it
// grow.
std::vector<AssetKind>& Kinds() {
  static std::vector<AssetKind> kinds = BasicAssetKinds();
  return kinds;
}

bool HasEnding(const AssetKind& kind, std::string_view ending) {
  return std::ranges::any_of(Split(kind.endings, " "),
                             [&](std::string_view known) { return EqualsIgnoringCase(known, ending); });
}

}  // namespace

void AssetKinds::Add(const AssetKind& kind) {
  const auto isSame = [&](const AssetKind& other) { return other.classInfo == kind.classInfo; };
  if (std::ranges::none_of(Kinds(), isSame)) Kinds().push_back(kind);
}

const AssetKind* AssetKinds::Choose(std::string_view path, const ClassInfo& wanted) {
  const std::string_view ending = EndingOf(path);
  const AssetKind* bytes = nullptr;
  bool isKnown = false;
  for (const AssetKind& kind : Kinds()) {
    if (kind.endings.empty()) bytes = &kind;
    if (!HasEnding(kind, ending)) continue;
    // A file of a one-run kind may turn out to be of a derived class, which shows only after
    // loading, so a wanted class below the kind's is accepted too.
    if (kind.classInfo().Is(wanted) || (kind.isForOneRun && wanted.Is(kind.classInfo()))) return &kind;
    isKnown = true;
  }
  // Bytes are the fallback for unknown extensions only: a known one whose kinds don't fit gives
  // null.
  return !isKnown && bytes && bytes->classInfo().Is(wanted) ? bytes : nullptr;
}

const AssetKind* AssetKinds::Expecting(const ClassInfo& wanted) {
  const auto kind =
      std::ranges::find_if(Kinds(), [&](const AssetKind& kind) { return kind.expect && kind.classInfo().Is(wanted); });
  return kind == Kinds().end() ? nullptr : &*kind;
}

std::string_view BareName(std::string_view path) {
  path = WithoutEnding(path);
  // Without a slash, npos + 1 wraps to 0 and the whole name is kept.
  return path.substr(path.rfind('/') + 1);
}

std::string_view WithoutEnding(std::string_view path) {
  const size_t dot = path.rfind('.'), slash = path.rfind('/');
  // A dot in a folder's name doesn't count: "v1.2/readme" has no extension.
  const bool hasEnding = dot != path.npos && (slash == path.npos || dot > slash);
  return hasEnding ? path.substr(0, dot) : path;
}

std::string_view EndingOf(std::string_view path) {
  const std::string_view rest = path.substr(WithoutEnding(path).size());
  return rest.empty() ? rest : rest.substr(1);
}

}  // namespace Engine
