#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

namespace MavoGame {

struct CsvSceneInfo;

// Which resources a stage needs, by the tables. The two lists differ in what they follow, and both take the ids of the
// sound table for resource ids: the content is numbered for that.

// The ids that are loaded with the scene, each once. Without a list of monsters, none of the scene's own count either.
std::vector<int32_t> PreloadIdsOfStage(const CsvSceneInfo& scene, std::span<const int32_t> heroIds,
                                       const std::optional<std::vector<int32_t>>& monsterIds);

// The asset paths to download before the map is entered, each once.
std::vector<std::string> DownloadPathsOfStage(int32_t mapId, std::span<const int32_t> heroIds);

}  // namespace MavoGame
