/*
 * Chooses the first server's address and writes it to Const. An address from the command line wins
 * outright; otherwise the built-in JSON is applied first and a stored move after it, so that the
 * move sees the content's address.
 */
#include "core/account/UrlReplaceModel.h"

#include "core/settings/BuiltInJson.h"
#include "core/settings/Const.h"
#include "engine/scene/FreshState.h"
#include "engine/values/EnumInfo.h"
#include "engine/values/Numbers.h"

namespace {

struct MovedServer {
  std::string from, to;
};

// HOST:PORT
void UseAddress(const std::string& text) {
  // Without a colon the whole text is the host and the port becomes 0, as it does when the port
  // isn't a number.
  const size_t colon = std::min(text.find(':'), text.size());
  Const::s_init_host = text.substr(0, colon);
  Const::s_init_port = Engine::ReadInt32(text.substr(std::min(colon + 1, text.size()))).value_or(0);
}

}  // namespace

std::string UrlReplaceModel::GetEnvName() {
  return Engine::NameOf(BACKSTAGE_SELECT);
}

void UrlReplaceModel::StartReplaceUrl() {
  const JSONObject addresses = ReadBuiltInJson("Config/UrlReplaceJson");
  const JSONObject section =
      Const::IS_RELEASE ? addresses.GetField("release") : addresses.GetField("debug").GetField(GetEnvName());
  const JSONObject address = section.GetField("socket_url");
  if (!GivenAddress.empty()) return UseAddress(GivenAddress);
  // Without a text here, the host and port already in Const stay and are compared with the move.
  if (address.IsString()) UseAddress(address.str());
  const auto& moved = Engine::FreshState<MovedServer>();
  if (Const::s_init_host + ":" + std::to_string(Const::s_init_port) == moved.from) UseAddress(moved.to);
}

void UrlReplaceModel::MoveAddress(std::string from, std::string to) {
  Engine::FreshState<MovedServer>() = {std::move(from), std::move(to)};
  // Runs the whole choice again, so a move takes effect at once, unless GivenAddress is set.
  StartReplaceUrl();
}
