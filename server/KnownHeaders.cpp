/*
 * Rebuilds the two JSON documents of each device from whole texts and differences. A request finds
 * or makes its device's entry, both documents take their part, and a failure becomes the code that
 * asks for one again. Nothing here locks, so calls must not overlap.
 */
#include "server/KnownHeaders.h"

#include <algorithm>

namespace {

constexpr size_t kMostDevices = 256, kLongestDocument = 1 << 20;

}  // namespace

bool KnownHeaders::Document::Take(const std::string& text, bool isDifference, int32_t newVersion) {
  const bool isEmpty = text.empty() || text == "{}";
  // With version 5 held, a difference with content must bring 6, and an empty one 5 again. A
  // misfit returns before anything changes, so the old document stays.
  if (isDifference && (!json || newVersion != version + !isEmpty)) return false;
  version = newVersion;
  if (isDifference && isEmpty) return true;
  const JSONObject sent(text);
  const bool isObject = JSONObject::IsObject(sent);
  if (isObject && isDifference) {
    json.MergeTotalField(sent);
  } else {
    json = isObject ? sent : nullptr;
  }
  length = isDifference ? length + text.size() : text.size();
  if (json && length > kLongestDocument) length = json.print().size();  // most differences replace what was there
  // Without a document the next difference fails too, until a whole text comes.
  if (length > kLongestDocument) json = nullptr;
  return static_cast<bool>(json);
}

KnownHeaders::Device& KnownHeaders::DeviceOf(const std::string& id) {
  // Room is made before the insertion, so the map stays within 256 devices, and a known device
  // pushes out none.
  if (m_devices.size() >= kMostDevices && !m_devices.contains(id)) {
    m_devices.erase(
        std::ranges::min_element(m_devices, {}, [](const auto& entry) { return entry.second.lastRequest; }));
  }
  Device& device = m_devices[id];
  device.lastRequest = ++m_requests;
  return device;
}

int32_t KnownHeaders::Take(const client_netio_protocol::ClientRequest& request) {
  constexpr int32_t kWantsHeader = 32011, kWantsExtraInfo = 32012;
  Device& device = DeviceOf(request.did());
  const bool knowsHeader = !request.has_common_header_version() ||
                           device.commonHeader.Take(request.common_header(), request.common_header_inc_flag(),
                                                    request.common_header_version());
  const bool knowsExtraInfo =
      !request.has_extra_info_version() ||
      device.extraInfo.Take(request.extra_info(), request.extra_info_inc_flag(), request.extra_info_version());
  // Both were tried above, so a header that fails does not keep the extra information from being
  // taken.
  return !knowsHeader ? kWantsHeader : !knowsExtraInfo ? kWantsExtraInfo : 0;
}

KnownHeaders::Texts KnownHeaders::Of(const std::string& device) const {
  const auto known = m_devices.find(device);
  if (known == m_devices.end()) return {};
  return {known->second.commonHeader.json.print(), known->second.extraInfo.json.print()};
}
