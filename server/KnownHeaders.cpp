#include "server/KnownHeaders.h"

bool KnownHeaders::Document::Take(const std::string& text, bool isDifference, int32_t newVersion) {
  if (!isDifference) {
    json = JSONObject(text);
    version = newVersion;
    return true;
  }
  const bool isEmpty = text.empty() || text == "{}";
  if (!json || newVersion != version + !isEmpty) return false;
  if (!isEmpty) json.MergeTotalField(text);
  version = newVersion;
  return true;
}

int32_t KnownHeaders::Take(const client_netio_protocol::ClientRequest& request) {
  constexpr int32_t kWantsHeader = 32011, kWantsExtraInfo = 32012;
  Device& device = m_devices[request.did()];
  const bool knowsHeader = !request.has_common_header_version() ||
                           device.commonHeader.Take(request.common_header(), request.common_header_inc_flag(),
                                                    request.common_header_version());
  const bool knowsExtraInfo =
      !request.has_extra_info_version() ||
      device.extraInfo.Take(request.extra_info(), request.extra_info_inc_flag(), request.extra_info_version());
  return !knowsHeader ? kWantsHeader : !knowsExtraInfo ? kWantsExtraInfo : 0;
}

KnownHeaders::Texts KnownHeaders::Of(const std::string& device) const {
  const auto known = m_devices.find(device);
  if (known == m_devices.end()) return {};
  return {known->second.commonHeader.json.print(), known->second.extraInfo.json.print()};
}
