#pragma once

#include <map>
#include <string>

#include "core/json/JSONObject.h"
#include "net/protocol/client_netio_protocol.pb.h"

// What the server knows of the common header and extra information of each device. Requests carry them whole or as a
// difference, which only fits the version before it.
class KnownHeaders {
 public:
  struct Texts {
    std::string commonHeader, extraInfo;
  };

  // 0, or the code by which the server asks for a document that it cannot follow.
  int32_t Take(const client_netio_protocol::ClientRequest& request);
  Texts Of(const std::string& device) const;
  void Forget() { m_devices.clear(); }

 private:
  struct Document {
    JSONObject json = nullptr;
    int32_t version = 0;
    bool Take(const std::string& text, bool isDifference, int32_t newVersion);
  };
  struct Device {
    Document commonHeader, extraInfo;
  };

  std::map<std::string, Device> m_devices;
};
