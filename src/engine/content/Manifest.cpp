/*
 * Keeps a table of bundles and turns it into text and back. Lookups by name ignore case and scan
 * the entries in order, so the first of equal names counts. Load splits at the line ends and tabs
 * that Write puts in, so names and hashes must contain neither.
 */
#include "engine/content/Manifest.h"

#include <algorithm>

#include "engine/content/AssetKinds.h"
#include "engine/values/Error.h"
#include "engine/values/Text.h"

namespace Engine {
namespace {

constexpr char kSeparator = '\t';

}  // namespace

void Manifest::SetEntries(std::vector<Entry> entries) {
  m_entries = std::move(entries);
}

// The pointer leads into the entries and is valid until they are replaced.
const Manifest::Entry* Manifest::Find(std::string_view name) const {
  const auto entry =
      std::ranges::find_if(m_entries, [&](const Entry& entry) { return EqualsIgnoringCase(entry.name, name); });
  return entry == m_entries.end() ? nullptr : &*entry;
}

std::vector<std::string> Manifest::BundleNames() const {
  std::vector<std::string> names;
  for (const Entry& entry : m_entries) names.push_back(entry.name);
  return names;
}

// Follows dependencies with a stack, and `found` also marks what was visited, so circles end. If a
// needs b, and b needs c and a, then b and c are found and a is skipped as the start.
std::vector<std::string> Manifest::DependenciesOf(std::string_view name) const {
  std::vector<std::string> found;
  std::vector<const Entry*> open = {Find(name)};
  while (!open.empty()) {
    const Entry* entry = open.back();
    open.pop_back();
    // An unknown bundle has no entry: as the start it gives an empty list, as a dependency it is
    // listed but leads no further.
    if (!entry) continue;
    for (const std::string& dependency : entry->dependencies) {
      if (EqualsIgnoringCase(dependency, name) || std::ranges::find(found, dependency) != found.end()) continue;
      found.push_back(dependency);
      open.push_back(Find(dependency));
    }
  }
  return found;
}

std::string Manifest::HashOf(std::string_view name) const {
  const Entry* entry = Find(name);
  return entry ? entry->hash : std::string();
}

std::string Manifest::Write(const std::vector<Entry>& entries) {
  std::string text;
  for (const Entry& entry : entries) {
    text += entry.name + kSeparator + entry.hash;
    for (const std::string& dependency : entry.dependencies) text += kSeparator + dependency;
    text += '\n';
  }
  return text;
}

Asset* Manifest::Load(AssetFile file) {
  const std::string_view text(reinterpret_cast<const char*>(file.bytes.data()), file.bytes.size());
  std::vector<Entry> entries;
  for (const std::string_view line : Split(text, "\n")) {
    if (Trim(line).empty()) continue;
    // Only carriage returns are trimmed, as trimming tabs would lose an empty hash at the end of a
    // line.
    const std::vector<std::string_view> parts = Split(Trim(line, "\r"), std::string_view(&kSeparator, 1));
    if (parts.size() < 2)
      throw FormatError(file.path + ": \"" + std::string(line) + "\" lacks a bundle name or a hash");
    // A line with the parts a, 1f, b and c gives bundle a with hash 1f, which needs b and c.
    entries.push_back({std::string(parts[0]), std::string(parts[1]), {parts.begin() + 2, parts.end()}});
  }
  // Created after all lines are read, so a bad line leaves no half-filled manifest behind.
  Manifest* manifest = New<Manifest>();
  manifest->SetEntries(std::move(entries));
  return manifest;
}

}  // namespace Engine
