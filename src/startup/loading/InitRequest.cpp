/*
 * Chooses the server for the game's first request and builds that request from the account data.
 * ChooseEndPoint switches between the selected server and the fixed one while answers fail to
 * come. Whoever receives an answer must call NoteAnswer, or the next choice skips the selected
 * server.
 */
#include "startup/loading/InitRequest.h"

#include "core/account/AccountLoginModel.h"
#include "core/account/AccountUtil.h"
#include "core/account/UrlReplaceModel.h"
#include "core/json/JSONObject.h"
#include "core/settings/Const.h"
#include "engine/scene/FreshState.h"
#include "net/protocol/NetReq.h"
#include "net/selection/NetSelectionMgr.h"
#include "services/device/MVCountryCode.h"

namespace Startup {
namespace {

struct FastestServer {
  bool isUnanswered = false;  // it was chosen last, and hasn't answered yet
};

bool& IsFastestUnanswered() {
  return Engine::FreshState<FastestServer>().isUnanswered;
}

}  // namespace

void NoteAnswer() {
  IsFastestUnanswered() = false;
}

EndPoint ChooseEndPoint() {
  using MV::NetSelection::NetSelectionMgr;
  // Runs first, because a replaced address is looked for right below and takes precedence over all
  // other choices.
  UrlReplaceModel::StartReplaceUrl();
  const EndPoint fallback{Const::s_init_host, Const::s_init_port};
  if (!UrlReplaceModel::GivenAddress.empty()) return fallback;

  EndPoint chosen;
  if (!Const::IS_RELEASE && Const::IsLocalHostDebugModel) {
    chosen = {Const::s_local_debug_host, Const::s_local_debug_port};
  } else if (Const::NET_SELECTION_OPEN) {
    const std::string country = MVCountryCode::GetCountryCode().value_or("");
    // Without a country code the selection works with "default".
    NetSelectionMgr::Init(country.empty() ? "default" : country);
    bool& isUnanswered = IsFastestUnanswered();
    // Flips at each call. First call: false becomes true, and the selection is asked. No answer:
    // the next call makes it false and the fallback is used; the one after tries the selection
    // again. NoteAnswer resets it, so the selection is asked next time, too.
    isUnanswered = !isUnanswered;
    if (isUnanswered) NetSelectionMgr::GetServerEndPoint(chosen.host, chosen.port);
  }
  // A host without a port, or a port without a host, counts as no choice.
  return chosen.host.empty() || chosen.port == 0 ? fallback : chosen;
}

std::shared_ptr<NetReq> MakeInitRequest() {
  // A plain string would be parsed, and a password of digits would become a number.
  const auto text = JSONObject::StringJson;
  const JSONObject parameters(JSONObject::Type::OBJECT);
  parameters.AddField("rid", text(AccountUtil::AccountRid()));
  parameters.AddField("email", text(AccountUtil::AccountEmail()));
  parameters.AddField("passwd", text(AccountUtil::AccountPassword()));
  parameters.AddField("thid", text(""));
  // The cast makes this a JSON number, as with default_login below; new_account_flag goes out as
  // true.
  parameters.AddField("new_game_flag", int32_t{AccountLoginModel::m_is_new_game});
  parameters.AddField("acc_uid", AccountLoginModel::m_acc_uid);
  parameters.AddField("new_sid", AccountLoginModel::m_new_account_sid);
  parameters.AddField("province_id", AccountLoginModel::m_new_account_pid);
  parameters.AddField("new_account_flag", true);
  parameters.AddField("account_key", text(AccountUtil::AccountId()));
  parameters.AddField("account_type", AccountUtil::AccountType());
  parameters.AddField("login_flag", text(AccountUtil::LoginFlag()));
  parameters.AddField("default_login", int32_t{AccountLoginModel::m_is_password_login});

  const auto request = std::make_shared<NetReq>("init", 2005, 1);
  request->m_time_out = 30;
  request->AddJsonParam(parameters.print());
  return request;
}

}  // namespace Startup
