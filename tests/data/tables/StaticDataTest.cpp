/*
 * Follows the game's protobuf tables from their sources to the getters. A table arrives in a
 * static file or as a version in BinDatabase; GameData and DocmData parse it when it is first
 * needed, keep it and find its rows by id. The fixture itself plays the package of files and the
 * receiver of new content, and catches the behaviour records that are posted. Tables can also be
 * read ahead in the background, and pushed metadata can ask for content to be read again. Start
 * must come before tables are stored, because it clears received and parsed ones alike.
 */
#include <gmock/gmock.h>

#include <map>
#include <thread>

#include "core/bus/Manager.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/CryptCompress.h"
#include "core/files/PackageFiles.h"
#include "core/settings/ConfigUtil.h"
#include "data/client_netio_cobra_protocol.pb.h"
#include "data/servertables/Database.h"
#include "data/servertables/ServerTables.h"
#include "data/tables/ContentMeta.h"
#include "data/tables/DocmData.h"
#include "data/tables/GameData.h"
#include "data/tables/SvrMetaManager.h"
#include "data/tables/doc_main.pb.h"
#include "data/tables/game_main.pb.h"
#include "engine/content/Resources.h"
#include "engine/device/WebControl.h"
#include "engine/device/WorkControl.h"
#include "engine/values/Error.h"
#include "support/GameWorld.h"
#include "telemetry/LogManager.h"
#include "telemetry/UDPSender.h"

using client_netio_cobra_protocol::ClientResponse;
using Engine::LogType;
using google::protobuf::Message;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

namespace {

// The static files are those that the test puts into the package.
struct StaticData : testing::Test, PackageFiles, ContentMeta {
  StaticData() {
    Engine::WebControl::SetFake("http", [this](const Engine::WebCall& call) {
      posts.emplace_back(call.body);
      return Engine::WebAnswer{};
    });
    Start();
  }
  ~StaticData() override {
    GameData::InitThread();
    Start();
  }

  // Clears the received versions and the parsed tables. Clearing the first two alone would leave
  // tables in use that were already read, since the getters keep what they parsed.
  static void Start() {
    BinDatabase::Init();
    Database::Init();
    GameData::Init();
    DocmData::Init();
  }

  std::optional<std::vector<uint8_t>> LoadBytes(std::string_view package, std::string_view asset) override {
    // The map compares with std::less<>, so the string_view is looked up without building a
    // string. A file that isn't there is answered with no value, not with empty bytes.
    const auto found = files.find(asset);
    if (package != "static_files" || found == files.end()) return {};
    return Bytes(found->second);
  }
  void ReadAgain() override { ++metaReads; }

  static Engine::Bytes Bytes(std::string_view text) { return {text.begin(), text.end()}; }
  static void Store(const std::string& name, std::string_view data, int64_t number = 0) {
    BinDatabase::AddTable(name, 0, Bytes(data), number, 0);
  }
  // The table's name comes from the message type, so the two can't disagree.
  static void Store(const Message& table) { Store(table.GetDescriptor()->name(), table.SerializeAsString()); }

  // A static file that holds these tables.
  static std::string FileOf(std::initializer_list<const Message*> tables) {
    // Each table becomes an entry with its name and serialized bytes. FileOf({}) is therefore a
    // readable file that holds no tables, unlike a missing or damaged one.
    ClientResponse file;
    for (const Message* table : tables) {
      auto& entry = *file.add_table_dom_data();
      entry.set_table_name(table->GetDescriptor()->name());
      entry.set_dom_data(table->SerializeAsString());
      entry.set_updt_type(7);
      entry.set_seq_type(0);
      entry.set_dom_type(0);
      entry.set_seq(99);
    }
    file.set_service_type(0);
    file.set_ret_code(0);
    file.set_fresh_code(0);
    file.set_seq(0);
    file.set_svr_seq(0);
    file.set_game_time(0);
    file.set_cost_time(0);
    file.set_uid(0);
    file.set_sid(0);
    return file.SerializeAsString();
  }
  static doc_main::doc_battle Label(const std::string& text) {
    doc_main::doc_battle table;
    auto& row = *table.add_list();
    // Id 1 is the row that the tests look up as DocBattleLabelId::Missed.
    row.set_id(1);
    row.set_name(text);
    return table;
  }
  // Rows 1 to `count`, the last ones with these ids instead.
  template <class Table>
  static Table Rows(int count, std::initializer_list<int32_t> last = {}) {
    Table table;
    // Ids in `last` are added behind the counted rows: Rows(2, {2}) holds 1, 2 and 2, which is how
    // tests make a duplicate.
    for (int id = 1; id <= count; ++id) table.add_list()->set_id(id);
    for (const int32_t id : last) table.add_list()->set_id(id);
    return table;
  }

  // What the behaviour records tell that were sent since the last call.
  std::vector<std::string> TakeReports() {
    // Records are posted while the world runs, so it steps first. Each post is a list of records
    // with an encrypted JSON body. Clearing the posts at the end makes the next call tell just
    // what is new.
    world.Step(2);
    std::vector<std::string> texts;
    for (const JSONObject& post : posts) {
      for (int32_t i = 0; i < post.list_count(); ++i) {
        std::string record;
        CryptCompress::DecryptUrl(post.GetListAt(i).GetField("body").str(), record);
        texts.push_back(JSONObject(record).GetField("operate").str());
      }
    }
    posts.clear();
    return texts;
  }

  GameWorld world;
  std::map<std::string, std::string, std::less<>> files;
  std::vector<JSONObject> posts;  // to the collector of behaviour records
  int metaReads = 0;
  ScopedPort<PackageFiles> packageFilesPlug{this};
  ScopedPort<ContentMeta> contentMetaPlug{this};
};

// ---- The static files ----

TEST_F(StaticData, TablesOfBothFilesAreRead) {
  game_main::game_card_cobra cards;
  cards.add_list()->set_id(2001);
  cards.mutable_list(0)->mutable_a()->add_a6(-3);
  const auto labels = Label("STRING0 of STRING1");
  files["game.bytes.txt"] = FileOf({&cards});
  files["document_english.bytes.txt"] = FileOf({&labels});

  ASSERT_TRUE(SvrMetaManager::LoadStaticFiles());
  EXPECT_EQ(GameData::GetCardCobraByID(2001)->a().a6(0), -3);
  EXPECT_FALSE(GameData::GetCardCobraByID(2001)->has_at());
  EXPECT_EQ(GameData::GetCardCobraByID(1), nullptr);
  EXPECT_EQ(DocmData::GetEscLabel(DocBattleLabelId::Missed, {5, "x"}), "5 of x");
  // Without arguments the placeholders stay. Filling them in leaves the row itself unchanged, as
  // the check of name() below shows.
  EXPECT_EQ(DocmData::GetEscLabel(DocBattleLabelId::Missed, {}), "STRING0 of STRING1");
  // An id without a row gives a row with a fixed text, where the card getter gives null.
  EXPECT_EQ(DocmData::GetDocBattleById(DocBattleLabelId::Second)->name(), "空文案");
  EXPECT_EQ(DocmData::GetDocBattleById(DocBattleLabelId::Missed)->name(), "STRING0 of STRING1");
  EXPECT_THAT(TakeReports(), IsEmpty());
}

TEST_F(StaticData, TextsAreEnglishWhenThePlayersAreMissing) {
  ConfigUtil::ModifyField(ConfigType::LanguageId, 1);
  const auto english = Label("Missed"), german = Label("Verfehlt");
  files = {{"game.bytes.txt", FileOf({})}, {"document_english.bytes.txt", FileOf({&english})}};
  ASSERT_TRUE(SvrMetaManager::LoadStaticFiles());
  EXPECT_EQ(DocmData::GetEscLabel(DocBattleLabelId::Missed, {}), "Missed");

  // The English texts are parsed and kept, so a new start has to come before the German file is
  // used.
  Start();
  files["document_german.bytes.txt"] = FileOf({&german});
  ASSERT_TRUE(SvrMetaManager::LoadStaticFiles());
  EXPECT_EQ(DocmData::GetEscLabel(DocBattleLabelId::Missed, {}), "Verfehlt");
}

TEST_F(StaticData, MissingAndDamagedFilesAreReported) {
  EXPECT_FALSE(SvrMetaManager::LoadStaticFiles());
  EXPECT_THAT(TakeReports(), ElementsAre("[LoadingTrack]Load game error, 0"));
  Manager::MakeManagerObj();
  // The sender is set up after the failure and still sends its report, so a report made earlier
  // isn't lost.
  UDPSender::Init();
  Engine::WorkControl::WaitForWorkers();
  world.Step();
  EXPECT_THAT(world.log.Texts(LogType::Log),
              Contains(StartsWith("[UDPSender]sending:[LoadingTrack]Load game error, 0|")));
  EXPECT_TRUE(world.log.Has(LogType::Error, "[init]Load game data failed"));

  const auto cards = Rows<game_main::game_card_cobra>(1);
  files = {{"game.bytes.txt", FileOf({&cards})}, {"document_english.bytes.txt", "no message"}};
  EXPECT_FALSE(SvrMetaManager::LoadStaticFiles());
  EXPECT_THAT(TakeReports(), ElementsAre(StartsWith("[LoadingTrack]Load doc error, document_english.bytes.txt, 0")));
  EXPECT_THAT(world.log.Texts(LogType::Error), Contains(StartsWith("unserialize static data failed, ")));
  EXPECT_TRUE(world.log.Has(LogType::Error, "[init]Load doc data failed"));
  // The game file is read before the texts, and its tables stay loaded although the load as a
  // whole failed.
  EXPECT_NE(GameData::GetCardCobraByID(1), nullptr);
}

// ---- Tables ----

TEST_F(StaticData, TableIsReadOnce) {
  EXPECT_THROW(GameData::GetTitanCobra(), Engine::KeyMissing);
  Store("game_titan_cobra", "no table");
  // A table that can't be parsed gives null once. Its bytes are used up by the attempt, so the
  // next call throws as if no table had come.
  EXPECT_EQ(GameData::GetTitanCobra(), nullptr);
  EXPECT_THROW(GameData::GetTitanCobra(), Engine::KeyMissing);
  EXPECT_THAT(world.log.Texts(LogType::Error), ElementsAre(StartsWith("parse game card data failed:")));

  // The damaged version is still the oldest and would be found before the good one, so it has to
  // go first.
  BinDatabase::PopTable("game_titan_cobra");
  Store(Rows<game_main::game_titan_cobra>(3));
  const auto* table = GameData::GetTitanCobra();
  // The row is a pointer into the kept table, not a copy: id 3 stands at index 2. The bytes are
  // released after parsing, as the next check shows.
  EXPECT_EQ(GameData::GetTitanCobraByID(3), &table->list(2));
  EXPECT_EQ(Database::GetTableRPG("game_titan_cobra")->m_data, nullptr);

  // Empty bytes are a valid protobuf message without rows; null bytes count as no table.
  Store("game_basic_cobra", "");
  EXPECT_EQ(GameData::GetBasicCobra()->list_size(), 0);
}

TEST_F(StaticData, TwoRowsOfOneIdAreRefused) {
  Store(Rows<game_main::game_card_attribute_cobra>(2, {2}));
  // The list may hold 1, 2 and 2. A lookup by id needs the ids of the whole table to be unique, so
  // even asking for 1 throws.
  EXPECT_EQ(GameData::GetGameCardAttributeCobra()->list_size(), 3);
  EXPECT_THROW(GameData::GetCardAttributeCobraById(1), Engine::DuplicateKey);
}

TEST_F(StaticData, FieldsUnknownToTheGameArePassedOver) {
  // A hero 7 whose part "a" has the fields 2 and 3, and a list written in one piece.
  Store("game_max_hero", "\x0a\x0d\x08\x07\x1a\x09\x10\x09\x18\x05\x2a\x03\x01\x02\x03");
  const auto* hero = GameData::GetMaxHeroByID(7);
  ASSERT_NE(hero, nullptr);
  EXPECT_EQ(hero->a().a12(), 5);
  EXPECT_THAT(hero->a().a6(), ElementsAre(1, 2, 3));
}

TEST_F(StaticData, ANewStartForgetsAllTables) {
  const auto store = [](int count) {
    Store(Rows<game_main::game_titan_cobra>(count));
    game_main::game_battle_const_cobra constants;
    constants.set_a0(count);
    Store(constants);
  };
  store(1);
  EXPECT_EQ(GameData::GetTitanCobra()->list_size(), 1);
  EXPECT_EQ(GameData::GetBattleConstCobra()->a0(), 1);
  Start();
  store(2);
  EXPECT_EQ(GameData::GetTitanCobra()->list_size(), 2);
  EXPECT_EQ(GameData::GetBattleConstCobra()->a0(), 2);
}

TEST_F(StaticData, ForgottenTablesAreReadAgain) {
  Store(Label("Missed"));
  for (const char* text : {"Missed", "Verfehlt"}) {
    EXPECT_EQ(DocmData::GetEscLabel(DocBattleLabelId::Missed, {}), text);
    // The second round finds this version because Init, called from the script, makes DocmData
    // forget the one it parsed.
    Store(Label("Verfehlt"));
    world.Run("DocmData.Init()");
  }
}

// ---- Reading ahead ----

struct ReadingAhead : StaticData {
  static constexpr int kRows = 3000;

  // `lastSkills` is added behind the skill rows, so an id from 1 to kRows there makes that table
  // fail when its ids are indexed.
  static void StoreAll(std::initializer_list<int32_t> lastSkills = {}) {
    Store(Rows<game_main::game_card_cobra>(kRows));
    Store(Rows<game_main::game_max_hero>(kRows));
    Store(Rows<game_main::game_card_skill_cobra>(kRows, lastSkills));
    Store(Rows<game_main::game_skill_effect_cobra>(kRows));
  }
  // Spins without a time limit and doesn't step the world, so the condition must come true through
  // another thread.
  template <class Condition>
  static void WaitFor(const Condition& condition) {
    while (!condition()) std::this_thread::yield();
  }
};

TEST_F(ReadingAhead, RowsAreThereAtAnyMoment) {
  for (int round = 0; round < 5; ++round) {
    Start();
    StoreAll();
    GameData::InitData();
    // Asks for ids 3000 down to 2901 right after InitData, so the main thread wants rows while the
    // reading ahead may still be going on.
    for (int32_t id = kRows; id > kRows - 100; --id) {
      ASSERT_EQ(GameData::GetSkillEffectCobraByID(id)->id(), id);
      ASSERT_EQ(GameData::GetCardCobraByID(id)->id(), id);
    }
    // Odd rounds call InitData again after the reading has finished, even rounds possibly in the
    // middle of it.
    if (round % 2) WaitFor([] { return GameData::m_has_init.load(); });
    GameData::InitData();
    ASSERT_EQ(GameData::GetMaxHeroByID(1)->id(), 1);
  }
  EXPECT_THAT(world.log.Texts(LogType::Exception), IsEmpty());
}

TEST_F(ReadingAhead, EndsAtATableThatIsWrong) {
  StoreAll({1});
  GameData::InitData();
  // An error while reading ahead isn't thrown to the main thread but logged, so the log tells when
  // the reading has failed.
  WaitFor([&] { return !world.log.Texts(LogType::Exception).empty(); });
  GameData::InitThread();
  EXPECT_FALSE(GameData::m_has_init);
  EXPECT_EQ(GameData::GetSkillEffectCobraByID(kRows)->id(), kRows);
  // Asked for directly, the table with two rows of id 1 throws to the caller, while the effects
  // above can still be read.
  EXPECT_THROW(GameData::GetCardSkillCobraByID(2), Engine::DuplicateKey);
}

// ---- Newer content ----

TEST_F(StaticData, PushedMetaIsAppliedInOrder) {
  const auto push = [](const std::string& json, int64_t number) {
    Store("op_new_meta", json, number);
    MsgManager::Broadcast("data:action_op_new_meta_update", Engine::Table());
  };
  const auto version = [] { return SvrMetaManager::GetMetaData().GetField("version").print(); };
  LogManager::ForceSendImmediately = true;
  SvrMetaManager::Init();
  EXPECT_TRUE(SvrMetaManager::GetMetaData().IsNull());
  push(R"({"version":3,"reload_flag":1})", 5);
  EXPECT_EQ(version(), "3");
  // 4 comes after 5 was applied and is passed over. The flag asks for a reload, but none happens
  // before the login is over.
  push(R"({"version":2,"reload_flag":1})", 4);
  EXPECT_EQ(version(), "3");
  EXPECT_EQ(metaReads, 0);
  EXPECT_EQ(TakeReports().at(0), R"(svr_meta has update data = {"version":3,"reload_flag":1})");

  BinDatabase::SetLoginOver(true);
  push(R"({"version":4})", 6);
  EXPECT_EQ(metaReads, 0);
  push(R"({"version":5,"reload_flag":1})", 7);
  EXPECT_EQ(metaReads, 1);
  EXPECT_EQ(version(), "5");

  // A restarted server counts anew.
  BinDatabase::Receive("op_new_meta", 0, {}, 1, 0, {1});
  // Receive has made the new count known without storing anything, so 2 is newer than the 7 before
  // it. The 1 that follows is older than 2 and changes neither the version nor the number of
  // reloads.
  push(R"({"version":6,"reload_flag":1})", 2);
  push(R"({"version":7,"reload_flag":1})", 1);
  EXPECT_EQ(metaReads, 2);
  EXPECT_EQ(version(), "6");
}

// ---- Texts ----

TEST_F(StaticData, CountsAreShort) {
  // Up to 10,000 the number is written out. Above that it is divided by 1000 without rounding and
  // loses its sign, so 15,999 gives 15K. The same limit decides on M: 10,000,999 / 1000 is 10,000
  // and stays K, 10,001,000 / 1000 is 10,001 and becomes 10M. INT32_MIN has no positive
  // counterpart in 32 bits, yet reads 2147M.
  const std::pair<int32_t, const char*> cases[] = {
      {0, "0"},       {10000, "10000"},     {10001, "10K"},    {-10001, "10K"},
      {15999, "15K"}, {10000999, "10000K"}, {10001000, "10M"}, {INT32_MIN, "2147M"},
  };
  for (const auto& [count, text] : cases) EXPECT_EQ(DocmData::GetKMBTNum(count), text);
}

TEST_F(StaticData, PrivacyTextIsEnglishWhenThePlayersIsMissing) {
  GameWorld::UseResourcesOfGame();
  ConfigUtil::ModifyField(ConfigType::LanguageId, 1);
  EXPECT_TRUE(JSONObject::IsObject(DocmData::GetUserPrivacyJson()));
  // The text from the first call isn't kept: with the new folder the German file is found without
  // a new start.
  Engine::Resources::SetFolder(world.folder / "resources");
  world.Write("resources/Config/doc_user_privacy_german.json", R"({"1":{"info":"Hallo"}})");
  EXPECT_EQ(DocmData::GetUserPrivacyJson().print(), R"({"1":{"info":"Hallo"}})");
}

TEST_F(StaticData, ScriptsReachTheTexts) {
  Store(Label("STRING0%"));
  doc_main::doc_card cards;
  cards.add_list()->set_id(2001);
  cards.mutable_list(0)->set_nick_name("Ann");
  Store(cards);
  // MetaVersion is text, as a number 1.10 would lose its zero, and ServerTables answers what the
  // script has set. Lists count from 0 in scripts, and an unknown id gives nil.
  world.Run(R"(
    SvrMetaManager.MetaVersion = "1.10"
    result = table.concat({DocmData.GetEscLabel(DocBattleLabelId.Missed, {5}), DocmData.GetKMBTNum(20000),
                           DocmData.GetDocBattleById(DocBattleLabelId.Missed).name, DocmData.GetDocCard().list.Count,
                           DocmData.GetDocCard().list[0].id, DocmData.GetDocCardById(2001).nick_name,
                           tostring(DocmData.GetDocCardById(1)), SvrMetaManager.MetaVersion}, " ")
  )");
  EXPECT_EQ(world.Run("return result"), "5% 20K STRING0% 1 2001 Ann nil 1.10");
  EXPECT_EQ(ServerTables().MetaVersion(), "1.10");
}

}  // namespace
