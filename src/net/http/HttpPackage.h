#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/protocol/NetReq.h"

// An HTTP request and its result.
struct HttpPackage {
  HttpPackage() = default;
  explicit HttpPackage(NetReq& request)
      : m_seq(request.m_seq_num), m_url(request.ToJson()), m_time_out(request.m_time_out) {}

  int32_t m_seq = 0;
  std::string m_url;       // at first the request's document, which the scripts replace with the URL
  float m_time_out = 0;    // seconds
  int32_t m_ret_code = 0;  // the server's, or 10000 without an answer that can be read
  std::string m_error;     // of the connection, or what is wrong with the answer
  bool m_is_time_out = false;
  float m_time_cost = 0;  // seconds
  std::vector<TableDataNode> m_data_list;

  static void Describe(Engine::TypeInfo<HttpPackage>& type);
};
