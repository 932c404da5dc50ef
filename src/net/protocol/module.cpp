/*
 * Makes the network layer's request, package and protobuf record types known to the engine's class
 * registry. DescribeProtocol adds the classes to the registry, and the Describe functions here
 * fill in a TypeInfo with the constructors, fields and methods of their class. The conversion at
 * the top turns a request's response container into an engine value and back.
 */
#include "net/module.h"

#include "engine/values/Fields.h"
#include "net/protocol/Messages.h"
#include "net/protocol/Package.h"

// Goes by way of a vector of the same element type, whose conversion does the work for the
// elements.
template <>
struct Engine::Conversion<NetReq::Responses> {
  using Items = Conversion<std::vector<NetReq::Responses::value_type>>;
  static constexpr Type::Kind kind = Type::Kind::List;
  // An empty container becomes a default Value and not a list of length 0, so whoever reads the
  // value must be ready for both.
  static Value To(const NetReq::Responses& responses) { return responses.empty() ? Value() : Items::To(responses); }
  static NetReq::Responses From(const Value& value) {
    const auto items = Items::From(value);
    return {items.begin(), items.end()};
  }
};

void TableDataNode::Describe(Engine::TypeInfo<TableDataNode>& type) {
  type.Constructor<>();
  Engine::DescribeFields<&TableDataNode::m_table_name, &TableDataNode::m_data>(type);
}

void NetReq::Describe(Engine::TypeInfo<NetReq>& type) {
  using N = NetReq;
  // The two constructors with three arguments differ in the type of the second one, a number or a
  // text.
  type.Constructor<>().Constructor<std::string, int32_t, int32_t>().Constructor<std::string, std::string, int32_t>();
  Engine::DescribeFields<
      &N::m_host, &N::m_command, &N::m_request_type, &N::m_can_abandon, &N::m_abandon_other, &N::m_abandon_by_commond,
      &N::m_sync, &N::m_is_time_out, &N::m_err_code, &N::m_err_msg, &N::m_time_cost, &N::m_seq_num, &N::m_begin_time,
      &N::m_time_out, &N::m_refresh_type, &N::m_need_response, &N::m_error_attention_type, &N::m_is_login,
      &N::m_err_attention_callback, &N::m_err_pop, &N::extra_info, &N::m_is_low_priority, &N::json_param,
      &N::m_json_header_param, &N::m_json_header_extra_param, &N::m_wait_time, &N::m_status, &N::m_can_process_pkg,
      &N::str_bids_list, &N::m_suc_callback, &N::m_fail_callback, &N::m_add_time, &N::m_send_time, &N::m_local_param,
      &N::m_table_data_list, &N::m_socket_response_list, &N::m_service_type, &N::m_is_socket, &N::onFinished>(type);
  // A property and not a plain field, so that a write goes through SetIsDone. The texts here and
  // below are given apart from the member pointers: renaming a C++ method leaves its registered
  // name as it is until the text is changed too.
  type.Property<&N::isDone, &N::SetIsDone>("isDone")
      .Method<&N::AddJsonParam>("AddJsonParam")
      .Method<&N::GetJsonParam>("GetJsonParam")
      .Method<&N::SetHeaderParam>("SetHeaderParam")
      .Method<&N::SetHeaderExtraParam>("SetHeaderExtraParam")
      .Method<&N::SetLocalParam>("SetLocalParam")
      .Method<&N::GetLocalParam>("GetLocalParam")
      .Method<&N::ToJson>("ToJson")
      .Method<&N::ToCommonHeaderJson>("ToCommonHeaderJson")
      .Method<&N::ToHeaderJson>("ToHeaderJson")
      .Method<&N::ToRequestJson>("ToRequestJson")
      .Method<&N::AddCommonHeaderFieldString>("AddCommonHeaderFieldString")
      .Method<&N::AddCommonHeaderFieldInt>("AddCommonHeaderFieldInt")
      .Method<&N::AddCommonHeaderFieldLong>("AddCommonHeaderFieldLong")
      .Method<&N::Finish>("Finish");
  type.Method<&N::Init>("Init")
      .Method<&N::UnInit>("UnInit")
      .Method<&N::InitStaticParamJson>("InitStaticParamJson")
      .Method<&N::InitCommonHeaderCache>("InitCommonHeaderCache")
      .Method<&N::ClearCommonHeaderCache>("ClearCommonHeaderCache")
      .Method<&N::UpdateStaticParamJson>("UpdateStaticParamJson")
      .Method<&N::SetStaticInfo>("SetStaticInfo")
      .Method<&N::SetLastNetCost>("SetLastNetCost")
      .Method<&N::GetLastNetCost>("GetLastNetCost");
}

void Package::Describe(Engine::TypeInfo<Package>& type) {
  using P = Package;
  // The second constructor takes a reference that is not const, so it needs an existing request
  // and not a temporary.
  type.Constructor<>().Constructor<NetReq&>();
  Engine::DescribeFields<&P::m_is_invalid_pkg, &P::m_request, &P::m_response_list, &P::m_receive_time>(type);
}

// The two protocol namespaces both have a ClientRequest, a ClientResponse and a TableDomData, so
// these have to be added with their full names. A new record type needs a line of its own here.
void DescribeProtocol(Engine::ClassRegistry& registry) {
  registry.Add<TableDataNode>();
  registry.Add<NetReq>();
  registry.Add<Package>();
  registry.Add<client_netio_protocol::ClientRequest>();
  registry.Add<client_netio_protocol::RequestData>();
  registry.Add<client_netio_protocol::TableInfo>();
  registry.Add<client_netio_protocol::ClientResponse>();
  registry.Add<client_netio_protocol::TableDomData>();
  registry.Add<client_netio_protocol::RspModuleInfo>();
  registry.Add<client_netio_protocol::PackageType>();
  registry.Add<client_netio_protocol::DomDataType>();
  registry.Add<client_netio_cobra_protocol::ClientRequest>();
  registry.Add<client_netio_cobra_protocol::ClientResponse>();
  registry.Add<client_netio_cobra_protocol::TableDomData>();
}
