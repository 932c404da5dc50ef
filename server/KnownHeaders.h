#pragma once

#include <map>
#include <string>

#include "core/json/JSONObject.h"
#include "net/protocol/client_netio_protocol.pb.h"

// What the server knows of the common header and extra information of each device. Requests carry them whole or as a
// difference, which only fits the version before it. Of too many devices the one that was heard least lately is
// forgotten, and a document that has grown too large is asked for anew.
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
    size_t length = 0;  // of the texts that it was made from, since it was last measured
    bool Take(const std::string& text, bool isDifference, int32_t newVersion);
  };
  struct Device {
    Document commonHeader, extraInfo;
    int64_t lastRequest = 0;
  };
  Device& DeviceOf(const std::string& id);

  std::map<std::string, Device> m_devices;
  int64_t m_requests = 0;
};
