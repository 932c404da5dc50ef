/*
 * Follows the download of one packaged video until it is Here or Lost. Begin sets the names and
 * makes the first check; the owner then calls Step with the time passed, which does nothing unless
 * the state is Coming.
 */
#include "story/player/VideoFetch.h"

#include <algorithm>
#include <utility>

#include "assets/files/AssetNames.h"
#include "assets/resources/PoolTable.h"
#include "assets/update/AssetUpdateManager.h"
#include "engine/values/Text.h"

namespace Story {

void VideoFetch::Begin(std::string_view path) {
  m_package = Assets::PoolTable::PackageOf(POOL_TYPE::Video);
  m_name = Assets::NameOfPath(Engine::ToLower(path));
  m_arrived = 0;
  m_idleTime = 0;
  m_state = AssetUpdateManager::HasAssetKey(m_package, m_name) ? State::Coming : State::Lost;
  Step(0);
}

void VideoFetch::Step(float deltaTime) {
  if (m_state != State::Coming) return;
  // Tested first, so a file that has arrived counts even when the patience would run out in this
  // step.
  if (AssetUpdateManager::IsAssetDownloaded(m_package, m_name)) {
    m_state = State::Here;
  } else if (IsHopeless(deltaTime)) {
    m_state = State::Lost;
  }
}

std::string VideoFetch::File() const {
  return AssetUpdateManager::GetAssetLoadFullPath(m_package, m_name);
}

bool VideoFetch::IsHopeless(float deltaTime) {
  constexpr float kPatience = 15;  // seconds, in which a lost connection may come back
  int64_t arrived = 0, total = 0;
  AssetUpdateManager::GetUpdateProgress(arrived, total);
  // Any change in the byte count sets the idle time back to 0, so 10 idle seconds, some bytes and
  // 10 more don't add up to the limit.
  m_idleTime = std::exchange(m_arrived, arrived) == arrived ? m_idleTime + deltaTime : 0;
  return m_idleTime >= kPatience ||
         std::ranges::count(AssetUpdateManager::RefusedFiles(), m_package + "/" + m_name) > 0;
}

}  // namespace Story
