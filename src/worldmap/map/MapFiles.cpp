/*
 * Reads the map's data files and keeps the list of block samples. Static files come straight from
 * their package by path, while GetMapDataByte goes through the resource manager. InitSamples
 * extends one list, GetSampleBytes copies an entry of it into the shared `bytes`, and
 * ReleaseSampleBytes empties it.
 */
#include "worldmap/map/MapFiles.h"

#include <memory>

#include "assets/resources/ResMgr.h"
#include "assets/update/Load.h"
#include "core/json/JSONObject.h"
#include "engine/content/BasicAssets.h"
#include "engine/scene/FreshState.h"
#include "engine/values/Error.h"
#include "engine/values/Numbers.h"
#include "worldmap/map/MVMapUtil.h"

namespace {

constexpr std::string_view kStaticFilesPackage = "static_files";

struct BlockSample {
  std::string name;
  std::optional<Engine::Bytes> bytes;
};

std::vector<BlockSample>& BlockSamples() {
  struct Loaded {
    std::vector<BlockSample> samples;
  };
  return Engine::FreshState<Loaded>().samples;
}

}  // namespace

Engine::Value WorldMap::ReadStaticFile(const StaticFileKind& kind, int32_t id) {
  // The ending is left off here because the readers add it: prefix "cave_pos_data_" and id 7 give
  // "cave_pos_data_7", then ".txt".
  const std::string path = std::string(kind.prefix) + Engine::ToText(id);
  if (kind.ending == ".txt") return MVMapUtil::GetMapDataText(path);
  std::optional<Engine::Bytes> bytes = MVMapUtil::GetLandData(path);
  return bytes ? Engine::Value(std::move(*bytes)) : Engine::Value();
}

std::string MVMapUtil::GetMapDataText(Text path) {
  return Load::ForceLoadFile(kStaticFilesPackage, std::string(path) + ".txt");
}

std::optional<Engine::Bytes> MVMapUtil::GetLandData(Text path) {
  return Load::ForceLoadBytes(kStaticFilesPackage, std::string(path) + ".bytes");
}

Engine::Bytes MVMapUtil::GetMapDataByte(Text path) {
  // Shared, because an asset that has to be downloaded first arrives after this call.
  const auto found = std::make_shared<Engine::Ref<Engine::TextAsset>>();
  ResMgr::LoadMapData(path, [found](Engine::Asset* asset) { *found = dynamic_cast<Engine::TextAsset*>(asset); });
  // This also hits an asset that is still downloading: its callback fills `found` too late for
  // this call.
  if (!*found) throw Engine::NullReference("The map data \"" + std::string(path) + "\" is missing or no text asset");
  return (*found)->Bytes();
}

void MVMapUtil::InitSamples(Text dataconfig) {
  const JSONObject names(dataconfig);
  if (!names.IsArray()) throw Engine::FormatError("The names of the block samples are no JSON array");
  // Gathered apart first, so that an exception halfway leaves the existing samples as they were.
  std::vector<BlockSample> samples;
  for (int32_t i = 0; i < names.list_count(); ++i) {
    const std::string name = names.GetListAt(i).str();
    samples.push_back({name, Load("blocksample", name + ".bytes", true).bytes()});
  }
  // Appends: after a first call with 3 samples, those of the second start at index 3.
  for (BlockSample& sample : samples) BlockSamples().push_back(std::move(sample));
}

int32_t MVMapUtil::GetSampleBytes(int32_t idx) {
  if (idx < 0) throw Engine::RangeError("There is no block sample at " + Engine::ToText(idx));
  if (idx >= std::ssize(BlockSamples())) {
    bytes.reset();
    return -1;
  }
  const BlockSample& sample = BlockSamples()[static_cast<size_t>(idx)];
  // "BlockData12" gives 12.
  const std::optional<int32_t> number = Engine::ReadInt32(ResMgr::ReplaceString(sample.name, "BlockData", ""));
  if (!number) throw Engine::FormatError("The name of the block sample \"" + sample.name + "\" has no number");
  // Set only once the number is known, so a bad name leaves the former `bytes` in place.
  bytes = sample.bytes;
  return *number;
}

void MVMapUtil::ReleaseSampleBytes() {
  BlockSamples().clear();
}
