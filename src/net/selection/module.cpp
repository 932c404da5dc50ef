/*
 * Registers the records and classes of the endpoint selection with the engine, so that their
 * members can be reached by name. Each Describe writes the fields, properties or methods of one
 * type into the TypeInfo it is given, and DescribeSelection adds the types to a registry. Nothing
 * is measured or ranked here.
 */
#include "net/module.h"

#include "engine/values/Fields.h"
#include "net/protocol/Messages.h"
#include "net/selection/NetSelectionHelper.h"
#include "net/selection/NetSelectionMgr.h"

namespace MV::NetSelection {

void NetSelectionResult::Describe(Engine::TypeInfo<NetSelectionResult>& type) {
  using R = NetSelectionResult;
  // An empty argument list: the records are made without arguments and then hold the defaults of
  // their fields. The manager and the helper register no constructor.
  type.Constructor<>();
  Engine::DescribeFields<&R::m_net_name, &R::m_domain, &R::m_port, &R::m_socket_connect_time, &R::m_socket_send_time>(
      type);
  // Computed from the two times, not stored. With 30 and 12 the total is 42 and the endpoint is
  // available; with 30 and 0 the total is 30, yet it is not available.
  type.Property<&R::total_time>("total_time").Property<&R::is_available>("is_available");
}

void NetSelectionResultObj::Describe(Engine::TypeInfo<NetSelectionResultObj>& type) {
  type.Constructor<>();
  Engine::DescribeFields<&NetSelectionResultObj::result_list>(type);
}

void NetSelectionConfig::NetDomainInfo::Describe(Engine::TypeInfo<NetDomainInfo>& type) {
  type.Constructor<>();
  Engine::DescribeFields<&NetDomainInfo::domain, &NetDomainInfo::port>(type);
}

void NetSelectionConfig::Describe(Engine::TypeInfo<NetSelectionConfig>& type) {
  using C = NetSelectionConfig;
  type.Constructor<>();
  Engine::DescribeFields<&C::net_group_dic, &C::country_code_dic, &C::m_interval, &C::m_req_count>(type);
}

void ThreadParameter::Describe(Engine::TypeInfo<ThreadParameter>& type) {
  type.Constructor<>();
  Engine::DescribeFields<&ThreadParameter::config, &ThreadParameter::result_list>(type);
}

// Exposes no members, but the type still has its entry in DescribeSelection.
void NetSelectionHelper::Describe(Engine::TypeInfo<NetSelectionHelper>&) {}

void NetSelectionMgr::Describe(Engine::TypeInfo<NetSelectionMgr>& type) {
  using M = NetSelectionMgr;
  Engine::DescribeFields<&M::m_result_obj, &M::m_config, &M::full_path, &M::has_finish, &M::has_init,
                         &M::has_init_config>(type);
  // The compiler checks the member's address but not the text beside it, so a renamed method needs
  // both changed.
  type.Property<&M::CurNetName>("CurNetName")
      .Method<&M::Init>("Init")
      .Method<&M::CheckAndUpdateNetWorkSelection>("CheckAndUpdateNetWorkSelection")
      .Method<&M::InitConfig>("InitConfig")
      .Method<&M::InitPingPackage>("InitPingPackage")
      .Method<&M::GetPackageRequest>("GetPackageRequest")
      .Method<&M::GeneralNetworkTestList>("GeneralNetworkTestList")
      .Method<&M::GetSvrNetSelectionResultObj>("GetSvrNetSelectionResultObj")
      .Method<&M::GetResultFromFile>("GetResultFromFile")
      .Method<&M::SaveResultToFile>("SaveResultToFile")
      .Method<&M::GetConfigFullPath>("GetConfigFullPath")
      .Method<&M::GetNetSelectionResultList>("GetNetSelectionResultList")
      .Method<&M::GetTopSelectResult>("GetTopSelectResult")
      .Method<&M::GetServerEndPoint>("GetServerEndPoint")
      .Method<&M::GetNextEndPoint>("GetNextEndPoint")
      .Method<&M::CheckNetWorkThread>("CheckNetWorkThread")
      .Method<&M::CalculateNetTime>("CalculateNetTime");
}

}  // namespace MV::NetSelection

void DescribeSelection(Engine::ClassRegistry& registry) {
  using namespace MV::NetSelection;
  registry.Add<NetSelectionResult>();
  registry.Add<NetSelectionResultObj>();
  registry.Add<NetSelectionConfig>();
  // A nested type needs an entry of its own; net_group_dic holds values of it.
  registry.Add<NetSelectionConfig::NetDomainInfo>();
  registry.Add<ThreadParameter>();
  registry.Add<NetSelectionMgr>();
  registry.Add<NetSelectionHelper>();
}
