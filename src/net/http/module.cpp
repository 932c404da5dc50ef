/*
 * Registers HttpPackage, NetHttp with its nested types, and NetHttpHelper with the engine's type
 * descriptions. The Describe functions list the members that get a registered name, and
 * DescribeHttp adds the types to the registry. Most methods are bound directly; StringSplit goes
 * through a lambda, because its optional time and its changed dictionary are passed in another
 * form.
 */
#include "net/module.h"

#include "engine/values/Fields.h"
#include "net/http/NetHttpHelper.h"

void HttpPackage::Describe(Engine::TypeInfo<HttpPackage>& type) {
  using P = HttpPackage;
  // The default constructor isn't listed; the one described fills the package from a request.
  type.Constructor<NetReq&>();
  Engine::DescribeFields<&P::m_seq, &P::m_url, &P::m_time_out, &P::m_ret_code, &P::m_error, &P::m_is_time_out,
                         &P::m_time_cost, &P::m_data_list>(type);
}

void NetHttp::DataTableBrief::Describe(Engine::TypeInfo<DataTableBrief>& type) {
  using D = DataTableBrief;
  type.Constructor<>();
  Engine::DescribeFields<&D::m_table_name, &D::m_md5, &D::m_timestamp, &D::m_en_flag, &D::m_data_len, &D::m_byte_data,
                         &D::m_seq_num, &D::m_update_type, &D::m_dom_type, &D::m_is_bin_json, &D::m_uid, &D::m_sid>(
      type);
}

void NetHttpHelper::Describe(Engine::TypeInfo<NetHttpHelper>& type) {
  // OnStart passes the same string "StartGetIp" to CancelCalls and CallLater, so change them
  // together.
  type.Method<&NetHttpHelper::StartGetIp>("StartGetIp").Method<&NetHttpHelper::StopAll>("StopAll");
}

void NetHttp::Describe(Engine::TypeInfo<NetHttp>& type) {
  type.Method<&NetHttp::Init>("Init")
      .Method<&NetHttp::SetPackageReceiveCallback>("SetPackageReceiveCallback")
      .Method<&NetHttp::AddPackage>("AddPackage")
      .Method<&NetHttp::RemovePackage>("RemovePackage")
      .Method<&NetHttp::ClearPackage>("ClearPackage")
      .Method<&NetHttp::SendRequest>("SendRequest")
      .Method<&NetHttp::SendUrlReq>("SendUrlReq")
      .Method<&NetHttp::GetLastNetCost>("GetLastNetCost")
      // Adds the sections of an answer to the table, from the byte `start` on, which counts from 0. With `overrides`
      // all of them get `timestamp`. The table is returned after the code.
      .Method<[](const Engine::Bytes& bytes, Sections& sections, int32_t start, bool overrides, int64_t timestamp,
                 Engine::Value& filled) {
        // Without `overrides` the optional is empty, and each section keeps the time from its own
        // head.
        const SPLIT_ERROR error =
            StringSplit(bytes, sections, start, overrides ? std::optional(timestamp) : std::nullopt);
        // Filled whatever the code is: after an error it holds the sections that were added before
        // the bad one.
        filled = Engine::Conversion<Sections>::To(sections);
        return error;
      }>("StringSplit");
}

void DescribeHttp(Engine::ClassRegistry& registry) {
  registry.Add<HttpPackage>();
  registry.Add<NetHttp>();
  registry.Add<NetHttp::DataTableBrief>();
  registry.Add<NetHttp::DATA_ERROR>();
  registry.Add<NetHttp::SPLIT_ERROR>();
  registry.Add<NetHttpHelper>();
}
