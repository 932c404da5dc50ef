/*
 * Fills the table database from the files in the package and reacts when the operators announce
 * new content. LoadStaticFiles unpacks the game's tables first and the language's texts second.
 * UpdateMeta, which Init registers as a listener, takes over a pushed document if it is newer than
 * the last, and OfferReload may then have ContentMeta read its content again.
 */
#include "data/tables/SvrMetaManager.h"

#include <utility>

#include "base/runtime/Debuger.h"
#include "core/account/LoginModel.h"
#include "core/bus/MsgManager.h"
#include "core/files/PackageFiles.h"
#include "core/settings/ConfigUtil.h"
#include "data/client_netio_cobra_protocol.pb.h"
#include "data/servertables/BinDatabase.h"
#include "data/tables/ContentMeta.h"
#include "data/tables/StaticTable.h"
#include "engine/device/Clock.h"
#include "engine/device/ContentMistakes.h"
#include "engine/values/Numbers.h"
#include "telemetry/LogManager.h"
#include "telemetry/UDPSender.h"

namespace {

std::optional<Engine::Bytes> LoadStaticFile(std::string_view name) {
  return PackageFiles::Current().LoadBytes("static_files", name);
}

bool Fail(const std::string& file, const std::string& report, std::string_view line) {
  // A function and not a text, so that each of the two reports carries the time of its own
  // sending.
  const auto now = [&] { return "[LoadingTrack]" + report + ", " + Engine::ToText(Engine::Clock::RealTime()); };
  LogManager::CBLog(CB_LOG_TYPE::OTHER, now(), "", true);
  UDPSender::sendMessage(now());
  Debuger::LogError(line);
  Engine::ReportMistake("The package \"static_files\" has no " + file + ", or it is damaged.");
  return false;
}

}  // namespace

void SvrMetaManager::Init() {
  // Lower than a first push of generation 0 and number 0, which therefore still counts as new.
  m_last_seq = -1;
  m_last_generation = 0;
  m_meta_data = JSONObject();
  m_meta_version = ConfigUtil::GetMetaVersion();
  MsgManager::AddListener(MsgHelper::Action("data", "action_op_new_meta_update"),
                          MsgManager::TableListener(&UpdateMeta));
}

bool SvrMetaManager::LoadStaticFiles() {
  const auto game = LoadStaticFile("game.bytes.txt");
  // Without the game's tables the texts are not even tried.
  if (!game || !LoadStaticDataPB(*game))
    return Fail("game.bytes.txt", "Load game error", "[init]Load game data failed");

  const std::string name = LoginModel::GetCurDocName();
  auto texts = LoadStaticFile(name);
  // English steps in only for a file that is absent. One that is there but damaged makes the load
  // fail, and the report names the language's own file in either case.
  if (!texts) texts = LoadStaticFile("document_english.bytes.txt");
  if (!texts || !LoadStaticDataPB(*texts)) return Fail(name, "Load doc error, " + name, "[init]Load doc data failed");
  return true;
}

bool SvrMetaManager::LoadStaticDataPB(const Engine::Bytes& bytes) {
  client_netio_cobra_protocol::ClientResponse file;
  // Missing required fields are an error too. No table is added before the whole file has been
  // parsed, so a damaged file leaves the database as it was.
  if (const std::string error = ReadMessage(bytes, file); !error.empty()) {
    Engine::ReportMistake("unserialize static data failed, " + error);
    return false;
  }
  Debuger::Log("unserialize static data suc");
  for (const auto& table : file.table_dom_data()) {
    BinDatabase::AddTable(table.table_name(), 0, {table.dom_data().begin(), table.dom_data().end()}, 0, 0);
  }
  return true;
}

void SvrMetaManager::UpdateMeta(Engine::Table) {
  const std::shared_ptr<BinTableItem> pushed = BinDatabase::PopTable("op_new_meta");
  if (!pushed || !pushed->m_data) return;
  // Logged before the comparison, so pushes that are then dropped as outdated show in the log as
  // well.
  const std::string line = "svr_meta has update data = " + std::string(pushed->m_data->begin(), pushed->m_data->end());
  Debuger::Log(line);
  LogManager::CBLog(CB_LOG_TYPE::OTHER, line);
  // The generation counts first and the number only within it: (2, 0) is newer than (1, 9). An
  // equal pair is dropped, so a repeated push doesn't offer the reload twice.
  if (std::pair(pushed->m_generation, pushed->m_data_seq) <= std::pair(m_last_generation, m_last_seq)) return;

  SetMetaData(*pushed->m_data);
  m_last_seq = pushed->m_data_seq;
  m_last_generation = pushed->m_generation;
  // Comes last because it decides by m_meta_data, which must be the new document by then.
  OfferReload();
}

void SvrMetaManager::OfferReload() {
  const JSONObject isReloading = m_meta_data.GetField("reload_flag");
  // The flag has to be the integer 1, and a push that comes before the login is over asks for no
  // reload here.
  if (BinDatabase::LoginOver() && isReloading.IsInt() && isReloading.AsInt() == 1) ContentMeta::Current().ReadAgain();
}
