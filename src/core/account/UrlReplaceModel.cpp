#include "core/account/UrlReplaceModel.h"

#include "core/settings/BuiltInJson.h"
#include "core/settings/Const.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Numbers.h"

std::string UrlReplaceModel::GetEnvName() {
  return Engine::EnumOf<BACKSTAGE_SELECT_TYPE>().NameOf(static_cast<int64_t>(BACKSTAGE_SELECT));
}

void UrlReplaceModel::StartReplaceUrl() {
  const JSONObject addresses = ReadBuiltInJson("Config/UrlReplaceJson");
  const JSONObject section =
      Const::IS_RELEASE ? addresses.GetField("release") : addresses.GetField("debug").GetField(GetEnvName());
  const JSONObject address = section.GetField("socket_url");
  if (GivenAddress.empty() && !address.IsString()) return;
  const std::string text = GivenAddress.empty() ? address.str() : GivenAddress;
  const size_t colon = std::min(text.find(':'), text.size());
  Const::s_init_host = text.substr(0, colon);
  Const::s_init_port = Engine::ReadInt32(text.substr(std::min(colon + 1, text.size()))).value_or(0);
}
