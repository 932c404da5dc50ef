/*
 * Follows a NetReq from its construction through its JSON texts into the message that a Package
 * holds, and on to the callbacks at its end. The common header and the extra info are compared
 * with what was sent before and go out whole, as a difference or empty, each with its own version.
 * Much of this lives in static state of NetReq, Package, BinDatabase and UtilUserData, so the
 * order of sends within a test matters and the fixture sets up the start anew.
 */
#include "net/protocol/Package.h"

#include <gmock/gmock.h>

#include "core/account/UtilUserData.h"
#include "core/settings/ConfigUtil.h"
#include "core/settings/Const.h"
#include "data/servertables/BinDatabase.h"
#include "data/tables/SvrMetaManager.h"
#include "engine/values/Error.h"
#include "net/protocol/Messages.h"
#include "support/GameWorld.h"

namespace {

using client_netio_protocol::ClientRequest;

struct Requests : testing::Test {
  Requests() {
    ConfigUtil::Init();
    BinDatabase::Init();
    NetReq::Init();
    // Without this, a version and a document remembered from an earlier test would turn the first
    // send into a difference.
    Package::ClearRequestCaches();
    // Comes last, so tests that look at every line of the log don't see those of the setup.
    world.log.Clear();
  }
  ~Requests() override { NetReq::UnInit(); }

  static std::shared_ptr<NetReq> Make(const std::string& command, int32_t service = 2003) {
    return std::make_shared<NetReq>(command, service, 0);
  }
  // The message belongs to a package that GetTemporary keeps and fills again. The reference
  // therefore outlives the call but shows the latest send, which CarryOnlyWhatHasChanged uses on
  // purpose.
  static const ClientRequest& Send(const std::string& command) {
    return *Package::GetTemporary(*Make(command)).m_request;
  }

  GameWorld world;
};

// What the server hears of a document: "0 3 whole", "1 3" for no difference.
std::string Header(const ClientRequest& request) {
  // The flag comes first, 0 for a whole document and 1 for a difference, then the version. A text
  // over 100 characters is taken for the whole header; differences in these tests are far shorter.
  const std::string text = request.common_header();
  return std::to_string(request.common_header_inc_flag()) + " " + std::to_string(request.common_header_version()) +
         " " + (text.size() > 100 ? "whole" : text);
}
std::string ExtraInfo(const ClientRequest& request) {
  return std::to_string(request.extra_info_inc_flag()) + " " + std::to_string(request.extra_info_version()) + " " +
         request.extra_info();
}

TEST_F(Requests, CarryOnlyWhatHasChanged) {
  UtilUserData::ExtraInfo = R"({"vip":1})";
  EXPECT_EQ(Header(Send("init")), "0 1 whole");
  // A new user makes both documents go out whole again with the next version, although the extra
  // info itself is unchanged.
  BinDatabase::SetUserId(1001);
  const ClientRequest& request = Send("login_get");
  EXPECT_EQ(request.uid(), 1001u);
  EXPECT_EQ(Header(request), "0 2 whole");
  EXPECT_EQ(ExtraInfo(request), R"(0 2 {"vip":1})");
  // Nothing has changed since, so the difference is empty and the version stays at 2.
  EXPECT_EQ(Header(Send("build")), "1 2 ");
  EXPECT_EQ(ExtraInfo(request), "1 2 ");

  NetReq::UpdateStaticParamJson("store", "s2");
  // Only the new member clan is sent; vip has kept its value and is left out.
  UtilUserData::ExtraInfo = R"({"vip":1,"clan":{"id":5}})";
  EXPECT_EQ(Header(Send("build")), R"(1 3 {"store":"s2"})");
  EXPECT_EQ(ExtraInfo(request), R"(1 3 {"clan":{"id":5}})");
  // What is gone stays with the server.
  UtilUserData::ExtraInfo = R"({"clan":{"id":5}})";
  // Removing vip yields an empty difference and no new version, so the version counts what was
  // sent and not each change of the text.
  EXPECT_EQ(Header(Send("build")), "1 3 ");
  EXPECT_EQ(ExtraInfo(request), "1 3 ");

  // Forces a whole header and a new version without any change. The extra info has a switch of its
  // own and stays at 3 until that is used.
  Package::SetSendFullCommonHeader();
  EXPECT_EQ(Header(Send("build")), "0 4 whole");
  EXPECT_EQ(ExtraInfo(request), "1 3 ");
  Package::SetSendFullExtraInfo();
  EXPECT_EQ(Header(Send("build")), "1 4 ");
  EXPECT_EQ(ExtraInfo(request), R"(0 4 {"clan":{"id":5}})");
  BinDatabase::SetUserId(1002);
  EXPECT_EQ(Header(Send("build")), "0 5 whole");
  UtilUserData::ExtraInfo = "";
  // An empty text is sent as an empty object, and whole. The document after it is whole as well,
  // not a difference from the empty one.
  EXPECT_EQ(ExtraInfo(Send("build")), "0 5 {}");
  UtilUserData::ExtraInfo = R"({"clan":{"id":5}})";
  EXPECT_EQ(ExtraInfo(Send("build")), R"(0 6 {"clan":{"id":5}})");
}

TEST_F(Requests, HaveTheirPlaceInTheMessage) {
  const auto request = Make("mail_read");
  request->AddJsonParam(R"({"id":5})");
  request->SetHeaderParam(R"({"from":"test"})");
  Package::SetSendFullCommonHeader();
  Package package(*request);
  const client_netio_protocol::RequestData& data = package.m_request->request_list(0);
  EXPECT_EQ(package.m_request->request_list_size(), 1);
  EXPECT_EQ(data.service_type(), 2003);
  EXPECT_EQ(data.cmd(), "mail_read");
  EXPECT_EQ(data.request(), R"({"cmd":"mail_read","param":{"id":5}})");
  const JSONObject header(data.header());
  // The header carries the request's own number, so an answer can be matched to it.
  EXPECT_EQ(header.GetField("reqno").n1(), request->m_seq_num);
  EXPECT_EQ(header.GetField("from").str(), "test");

  // The header's members live on.
  EXPECT_EQ(JSONObject(Make("other")->ToHeaderJson()).GetField("from").str(), "test");
  // Parameters belong to a single request, in contrast to the header's members: nothing of the id
  // 5 shows up here.
  EXPECT_EQ(Make("other")->ToRequestJson(), R"({"cmd":"other","param":{}})");
}

TEST_F(Requests, DescribeDeviceAndPlayer) {
  // Members given here are merged into the common header of later requests, as build shows below.
  NetReq::SetStaticInfo(R"({"build":"x"})");
  const auto request = Make("init");
  const JSONObject header = request->ToCommonHeaderJson();
  EXPECT_EQ(header.GetField("vs").str(), "1.0");
  EXPECT_EQ(header.GetField("ad_version").str(), "1.0.0");
  EXPECT_EQ(header.GetField("in_check").n1(), 0);
  EXPECT_EQ(header.GetField("build").str(), "x");
  // A missing adjust_did is read as null, while the address is present as an empty text.
  EXPECT_TRUE(header.GetField("adjust_did").IsNull());
  EXPECT_EQ(header.GetField("ip").str(), "");
  // The id is held as a signed number, here -1294967296, and must be written as the unsigned
  // 3000000000.
  BinDatabase::SetUserId(static_cast<int32_t>(3'000'000'000));
  EXPECT_EQ(request->ToCommonHeaderJson().GetField("uid").print(), "3000000000");

  const JSONObject document(request->ToJson());
  // The complete document nests the same common header and adds the command to it.
  EXPECT_TRUE(document.GetField("header").GetField("build").ValueEquals(header.GetField("build")));
  EXPECT_EQ(document.GetField("header").GetField("command").str(), "init");
  EXPECT_EQ(document.GetField("request").print(), R"({"cmd":"init","param":{}})");
}

TEST_F(Requests, SendNumbersOnlyForTextsThatAreWrittenLikeThem) {
  // The quotes on the right show that a text was kept. Read as numbers, "007" and "1.50" would
  // lose digits, 24 digits exceed what a double holds exactly, and "3e444427" exceeds its range;
  // only a text that comes back unchanged may become a number.
  const std::pair<const char*, const char*> texts[] = {{"12345678", "12345678"},
                                                       {"3e444427", R"("3e444427")"},
                                                       {"12345e67", R"("12345e67")"},
                                                       {"1e5", R"("1e5")"},
                                                       {"007", R"("007")"},
                                                       {"1.50", R"("1.50")"},
                                                       {"123456789012345678901234", R"("123456789012345678901234")"},
                                                       {"a1b2", R"("a1b2")"}};
  for (const auto& [text, sent] : texts) {
    // The version arrives through the tables and the did through the static parameters, so both
    // ways are checked, and then the nested header of ToJson.
    SvrMetaManager::SetMetaVersion(text);
    NetReq::UpdateStaticParamJson("did", text);
    const JSONObject header = Make("init")->ToCommonHeaderJson();
    EXPECT_EQ(header.GetField("meta_ver").print(), sent);
    EXPECT_EQ(header.GetField("did").print(), sent);
    EXPECT_EQ(JSONObject(Make("init")->ToJson()).GetField("header").GetField("meta_ver").print(), sent);
  }
}

TEST_F(Requests, TellNoSecretsToTheLog) {
  const auto init = Make("init", 2005);
  // Here the secret stands under a telling name. The account request below has it under
  // "anything", so for that service the whole param must be masked.
  init->AddJsonParam(R"({"passwd":"open sesame","name":"n"})");
  const auto account = Make("login", 34079);
  account->AddJsonParam(R"({"anything":"open sesame"})");
  UtilUserData::ExtraInfo = R"({"email":"open sesame"})";
  for (const auto& request : {init, account}) {
    // The masking concerns the log alone: what is sent still has to hold the secret.
    EXPECT_THAT(request->ToJson(), testing::HasSubstr("open sesame"));
    EXPECT_THAT(Package(*request).m_request->request_list(0).request(), testing::HasSubstr("open sesame"));
  }
  // Proves that the request was logged at all; the check after it would also pass on an empty log.
  EXPECT_THAT(world.log.Texts(), testing::Contains(testing::HasSubstr(R"({"cmd":"login","param":"***"})")));
  EXPECT_THAT(world.log.Texts(), testing::Each(testing::Not(testing::HasSubstr("sesame"))));
}

TEST_F(Requests, AddressAndCommandChooseTheService) {
  const auto serviceOf = [](const std::string& host, const std::string& command) {
    // The sign tells whether a request goes over the socket: -2003 is service 2003 without it.
    const NetReq request(host, command, 0);
    return request.m_is_socket ? request.m_service_type : -request.m_service_type;
  };
  EXPECT_EQ(serviceOf(Const::s_server_url, "guide_finish"), 2009);
  EXPECT_EQ(serviceOf(Const::s_server_url, "heart_beat"), 2001);
  EXPECT_EQ(serviceOf(Const::s_server_url, "change_passwd"), 34079);
  EXPECT_EQ(serviceOf(Const::s_server_url, "build"), 2003);
  EXPECT_EQ(serviceOf(Const::s_server_url, "login_get"), 2009);
  // Before there is a user, login_get belongs to service 2009, and afterwards to 2003. The order
  // of these lines matters because the user id is static.
  BinDatabase::SetUserId(1);
  EXPECT_EQ(serviceOf(Const::s_server_url, "login_get"), 2003);
  EXPECT_EQ(serviceOf(Const::m_rank_url, "login"), 2012);
  EXPECT_EQ(serviceOf(Const::s_chat_url, ""), 2021);
  EXPECT_EQ(serviceOf(Const::s_static_url, ""), 2005);
  EXPECT_EQ(serviceOf(Const::s_iap_url, ""), 2003);
  // An address that isn't one of the known ones keeps the request off the socket.
  EXPECT_EQ(serviceOf("elsewhere", "login"), -2003);
}

// ---- The end of a request ----

TEST_F(Requests, TellHowTheyEnded) {
  const auto request = Make("build");
  std::string heard;
  request->m_suc_callback = [&](const std::shared_ptr<NetReq>& ended) {
    heard += "success ";
    ended->m_err_code = 5;
    // What a success listener throws doesn't leave SetIsDone. The failure callback runs instead
    // and finds the error code 5 that was set before the throw.
    throw Engine::RangeError("of the listener");
  };
  request->m_fail_callback = [&](const std::shared_ptr<NetReq>& ended) {
    heard += "failure " + std::to_string(ended->m_err_code);
    // Setting the request back to not done calls no callback again, or heard would hold more than
    // two entries, and this last value is the one that stays.
    ended->SetIsDone(false);
  };
  request->SetIsDone(true);
  EXPECT_EQ(heard, "success failure 5");
  EXPECT_FALSE(request->isDone());
}

TEST_F(Requests, AreReachedByScripts) {
  // Lists count from zero in scripts, yet ipairs walks them from the first entry. A listener must
  // get the very object the script holds, hence 7 and not 8. After Remove the sum stays at 5.
  // Texts keep a zero byte, so 'a\0b' has length 3, and while a field that was reset reads as
  // empty, the table_key that was never set reads as nil.
  const std::pair<const char*, const char*> cases[] = {
      {"return NetReq('build', 2001, 3).m_service_type", "2001"},
      {"return NetReq(Const.m_rank_url, 'top', 3).m_service_type", "2012"},
      {"return tostring(NetReq().m_socket_response_list)", "nil"},
      {"local r = NetReq('a', 1, 2) r.m_suc_callback = function(q) q.m_err_code = q == r and 7 or 8 end r.isDone = "
       "true "
       "return r.m_err_code",
       "7"},
      {"local r = NetReq('a', 1, 2) local t = {} r:SetLocalParam(t) return tostring(r:GetLocalParam() == t)", "true"},
      {"local n = 0 local f = function(q) n = n + q.m_seq_num end local r = NetReq() r.m_seq_num = 5 "
       "NetReq.onFinished:Add(f) r:Finish() NetReq.onFinished:Remove(f) r:Finish() return n",
       "5"},
      {"local r = NetReq() local none = r.m_table_data_list r.m_table_data_list = {} "
       "r.m_table_data_list:Add(TableDataNode()) r.m_table_data_list[0].m_table_name = 'hero' "
       "return tostring(none) .. r.m_table_data_list[0].m_table_name",
       "nilhero"},
      {"return Package(NetReq('build', 2003, 0)).m_request.request_list[0].cmd", "build"},
      {"local r = client_netio_protocol.ClientRequest() local d = client_netio_protocol.RequestData() d.cmd = 'x' "
       "r.request_list = {d, d} return r.request_list[1].cmd .. r.request_list.Count",
       "x2"},
      {"local r = client_netio_protocol.ClientRequest() r.request_list:Add(client_netio_protocol.RequestData()) "
       "local tables = r.request_list[0].table_info_list tables:Add(client_netio_protocol.TableInfo()) "
       "tables[0].table_name = 'hero' return r.request_list[0].table_info_list[0].table_name",
       "hero"},
      {"local r = client_netio_protocol.ClientResponse() local p = client_netio_protocol.PackageType "
       "r.ret_code = -5 r.info.module_name = 'm' "
       "return r.ret_code .. r.info.module_name .. r.err_msg .. tostring(r:ShouldSerializeerr_msg())",
       "-5mfalse"},
      {"local d = client_netio_protocol.TableDomData() d.dom_data = 'a\\0b' d.debug_str = 'x' d:Resetdebug_str() "
       "return #d.dom_data .. d.debug_str .. tostring(d.table_key)",
       "3nil"},
      {"local r = client_netio_protocol.ClientResponse() r.table_dom_data:Add(client_netio_protocol.TableDomData()) "
       "r.table_dom_data[0].table_name = 'hero' local all = '' "
       "for _, table in ipairs(r.table_dom_data) do all = all .. table.table_name end return all",
       "hero"},
  };
  for (const auto& [script, expected] : cases) {
    // The first run returns the error text, empty when the script went through, and leaves the
    // value in a global that the second run fetches. The function around it lets each script use
    // return and locals.
    EXPECT_EQ(world.Scripts().Run("result = (function() " + std::string(script) + " end)()", "test"), "") << script;
    EXPECT_EQ(world.Run("return result"), expected) << script;
  }
}

}  // namespace
