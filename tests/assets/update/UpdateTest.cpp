/*
 * Drives the asset updater end to end: a test lays out shipped and served files, publishes them,
 * lets the manager load the meta, and then compares texts, stored files, log lines and the
 * requests that the HTTP servers saw. Full runs go through Start or Update of the content helper.
 * Tests that stop halfway call Restart, LoadMeta, StepUntil and CheckBaseFile themselves, in that
 * order. Game time moves only as frames are stepped, so pauses of minutes cost little, while the
 * transfers go over real connections. Request counts matter as much as texts, since many cases are
 * about not fetching something twice.
 */
#include <atomic>
#include <chrono>
#include <cmath>
#include <filesystem>
#include <map>
#include <random>
#include <regex>

#include "assets/TestContent.h"
#include "assets/files/CFileUtil.h"
#include "assets/update/AssetDownloadManager.h"
#include "assets/update/AssetUpdateClient.h"
#include "assets/update/Catalogue.h"
#include "assets/update/ContentRecords.h"
#include "assets/update/Load.h"
#include "core/bus/MsgManager.h"
#include "core/cipher/Digests.h"
#include "engine/content/ZipWriter.h"
#include "engine/device/ClockControl.h"
#include "engine/render/Texture.h"
#include "engine/values/RecordJson.h"
#include "engine/values/TypeInfo.h"

using Engine::Files;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {

using Update = AssetUpdateManager;

// Starts each test with a package "texts" of three shipped files. a.txt and b.txt are those that
// later versions replace; same.txt stays as it is, which shows whether an untouched file is left
// alone. The listener counts the messages about a full disk.
class UpdateTest : public testing::Test {
 protected:
  UpdateTest() {
    content.Ship("texts/a.txt", "old a");
    content.Ship("texts/b.txt", "old b");
    content.Ship("texts/same.txt", "same");
    MsgManager::AddListener("system:action_disk_full", MsgManager::Listener([this] { ++diskFullMessages; }));
  }

  // Asking for an on-demand file this way also queues it. Such tests therefore call this once, let
  // the downloads finish, and call it again for the text.
  static std::string TextOf(std::string_view name) { return Load("texts", name, true).text(); }
  // Plain concatenation, so the store's path has to end with a slash. An empty name gives the
  // store folder itself, which some tests list or delete.
  static std::string InStore(const std::string& name) { return Update::GetAssetPath() + name; }
  // What a start without a server finds.
  static std::string TextsOffline() {
    // No LoadMeta comes between the restart and the base check, so the result rests on the records
    // and files on the device alone. Anything that an update stored without a usable record shows
    // up here as the old text.
    TestContent::Restart();
    Update::CheckBaseFile();
    return TextOf("a.txt") + ", " + TextOf("b.txt");
  }
  void ServeNewTexts() {
    content.Serve("texts/a.txt", "new a");
    content.Serve("texts/b.txt", "new b");
  }
  // Bytes that no archive makes smaller.
  static std::string Noise(size_t size) {
    // The fixed seed gives the same bytes at each call. Publishing or comparing the noise again
    // therefore sees unchanged content.
    std::mt19937 random(1);
    std::string noise(size, ' ');
    for (char& byte : noise) byte = static_cast<char>(random());
    return noise;
  }
  // The archive of "texts" is then no quicker than one file.
  void ShipNoise() { content.Ship("texts/noise.bytes", Noise(200'000)); }
  // On Linux, /dev/full can be opened, but writes to it fail as on a full disk. The link can't be
  // made over an existing file, so callers delete the path first, and they delete the link later
  // to give the disk its space back.
  static void FillDiskAt(const std::string& path) {
    Files::CreateFolder(std::filesystem::path(path).parent_path());
    std::filesystem::create_symlink("/dev/full", path);
  }
  // Joins without a separator, so one string shows both membership and order. "dbcea" means that d
  // is first and a last.
  static std::string Names(const std::vector<AssetInfoPtr>& assets) {
    std::string names;
    for (const AssetInfoPtr& asset : assets) names += asset->m_asset_name;
    return names;
  }
  // A meta that announces this archive for package "texts".
  void ServeArchive(const std::vector<std::pair<std::string, std::string>>& files) {
    // Needs a Publish before it, because it alters the "texts" entry that is already in the meta.
    // The "7" at the end of the file name and the entry's ts must agree, as the timestamp is part
    // of the address that is asked for.
    std::vector<Engine::ZipEntry> entries;
    for (const auto& [name, text] : files) entries.push_back({name, {text.begin(), text.end()}});
    const Engine::Bytes archive = Engine::WriteZip(entries);
    world.Write("served/texts/texts.1.zip.7", Engine::TextOf(archive));
    const JSONObject entry = SvrMetaManager::GetMetaData().GetField("pkg").GetField("texts");
    // Both digests fit the archive as it is served. A refusal then comes from what is inside the
    // archive and not from a broken transfer.
    for (const char* member : {"md5", "op_md5"}) entry.SetField(member, JSONObject::StringJson(GetMd5(archive)));
    entry.SetField("size", archive.size());
    entry.SetField("ts", JSONObject::StringJson("7"));
  }
  // The default size fits five-letter texts such as "new a", "new b" and "wrong". A longer text
  // needs its own size, as "forged" does with 6, or the item would be wrong in more than the test
  // intends.
  static std::string Item(const std::string& key, std::string_view text, int size = 5) {
    return "\"" + key + "\":{\"md5\":\"" + GetMd5(text) + "\",\"size\":" + std::to_string(size) + ",\"ts\":1}";
  }
  static std::string ListOf(const std::string& items) {
    return R"({"url":"u","url_bak":"v","file_list":{)" + items + "}}";
  }

  // Must stay above content, which is built from it: members are initialised in the order of their
  // declaration.
  GameWorld world;
  TestContent content{world};
  int diskFullMessages = 0;
};

TEST_F(UpdateTest, OnlyWhatChangedIsFetchedAndOnlyOnce) {
  ServeNewTexts();
  content.Ship("other/c.txt", "c");
  content.Serve("texts/zipped.txt---.zip", "unzipped");
  content.Start();
  // Three ways to name a file meet here: "A.txt" differs in case from the listed a.txt, "same" has
  // no extension, and zipped.txt is asked for without its features. The texts "new a", "same" and
  // "unzipped" follow each other without a gap.
  EXPECT_EQ(TextOf("A.txt") + TextOf("same") + TextOf("zipped.txt"), "new asameunzipped");
  EXPECT_EQ(Update::GetAssetInfo("texts", "same.txt")->m_is_local, AssetInfo::kShipped);
  // same.txt is absent because its shipped copy still fits. The archive and its op_texts.json are
  // gone by now as well.
  EXPECT_THAT(Files::ListFiles(InStore("texts")), ElementsAre("a.txt", "b.txt", "zipped.txt"));
  // The two changed files and the zipped one came in a single request, for the package's archive.
  // The second update below must add none.
  ASSERT_EQ(content.primary.Requests().size(), 1u);

  content.Update();
  EXPECT_EQ(content.primary.Requests().size(), 1u);
  // After a restart the record of new files has been folded into the main one, and an empty record
  // is left behind.
  EXPECT_EQ(Files::ReadText(InStore("update_info_file_utility.json")), "{\"keys\":[],\"values\":[]}\n");
  EXPECT_EQ(TextsOffline(), "new a, new b");
}

TEST_F(UpdateTest, AnAssetIsFoundInWhateverCaseItIsListedOrAskedFor) {
  content.Start();
  // The entry goes straight into the catalogue, without a file or a server, since only the lookup
  // is tested. The key keeps the case and the features it was listed with, while the names asked
  // for below vary in case and carry no features.
  Assets::Catalogue::Current().Add(
      Assets::ParseAssetInfo(SvrFileItem{3, 1, "x"}, "ui", "Win%News.assetbundle---.option"));
  for (const char* name : {"Win%News.assetbundle", "win%news.assetbundle", "WIN%NEWS.assetbundle"}) {
    EXPECT_TRUE(Update::HasAssetKey("ui", name)) << name;
    EXPECT_EQ(Update::GetAssetKey("ui", name), "Win%News.assetbundle---.option");
    EXPECT_EQ(Update::GetAssetLoadFullPath("ui", name), Update::GetAssetFullName("ui", "Win%News.assetbundle"));
  }
  EXPECT_TRUE(Update::HasAssetKey("texts", "A.TXT"));
  EXPECT_FALSE(Update::HasAssetKey("ui", "win%old.assetbundle"));
}

TEST_F(UpdateTest, TheBaseCheckFetchesForcedAndWantedFilesAndTheRestComesOnDemand) {
  // Three on-demand files differ in what brings them in: the first is forced, the second matches
  // the name that the base check is given, and the third waits until something loads it.
  content.Serve("texts/forced.txt---.force.option", "forced");
  content.Serve("texts/view/login.txt---.option", "wanted");
  content.Serve("texts/later.txt---.zip.option", "later");
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  content.StepUntil(Update::IsFinishedBaseUpdate);
  // The sizes are reset before the check so that the progress counts what this check queues. The
  // wanted name 'view%log' is just the beginning of view%login.txt; a % stands where the source
  // path has a slash.
  world.Run("AssetUpdateManager.InitDownLoadSize() AssetUpdateManager.CheckBaseFile({texts = {'view%log'}})");
  EXPECT_EQ(Names(AssetDownloadManager::WaitList()), "forced.txtview%login.txt");
  // "forced" and "wanted" have 6 bytes each, hence 12 in total, and nothing has arrived yet.
  EXPECT_EQ(world.Run("local done, total = AssetUpdateManager.GetUpdateProgress() return done .. '/' .. total"),
            "0/12");
  Update::CheckBaseFile();
  // A second check, this time without wanted names, neither queues the two files twice nor drops
  // the one that only the first check asked for.
  EXPECT_EQ(AssetDownloadManager::GetWaitDownloadCount(), 2);
  content.StepUntil(Update::IsFinishedBaseUpdate);

  // The load fails at once but queues the file, which is why FinishDownloads has something to
  // fetch. Afterwards the path from GetAssetType leads to the unpacked text, although the file was
  // served zipped.
  EXPECT_EQ(world.Run("return Load('texts', 'later', true).error"), "asset not exist, package :[texts]later");
  content.FinishDownloads();
  EXPECT_EQ(world.Run("local kind, path, name = AssetUpdateManager.GetAssetType('', 'texts', 'Later') "
                      "return tostring(kind) .. ' ' .. name .. ' ' .. CFileUtil.LoadFile(path)"),
            "TEXT later.txt later");
  EXPECT_TRUE(Load("texts", "later.txt", true).IsOption());
}

TEST_F(UpdateTest, AFileThatIsShippedZippedIsTakenOverWithoutADownload) {
  content.Ship("texts/deep/z.txt---.zip", "zipped");
  content.Ship("texts/broken.txt---.zip.force", "fetched");
  content.Publish();
  // Overwritten after publishing, so the meta still describes a good file while the copy beside
  // the program can't be unpacked. The updater has to notice this, log it once and turn to the
  // server.
  Files::Write(Update::ASSETS_RELEASE_PATH() + "texts/broken.txt.zip", "no archive");
  content.Update();
  EXPECT_EQ(TextOf("deep%z.txt") + TextOf("broken.txt"), "zippedfetched");
  // Only the damaged file costs a request; deep%z.txt is unpacked from what is shipped.
  EXPECT_EQ(content.primary.Requests().size(), 1u);
  EXPECT_EQ(CountLines(world, "[Raw To Local] Fail:broken.txt.zip"), 1);
}

TEST_F(UpdateTest, EachKindOfFileIsReadInItsOwnWay) {
  // x.lua and x.png share a base name. Without an extension the script is found, and with ".png"
  // the picture.
  content.Ship("texts/mod/x.lua", "return 1");
  content.Ship("texts/mod/x.png", SamplePicture());
  content.Ship("texts/bad.png", "no picture");
  content.Ship("texts/game.bytes.txt", "tables");
  content.Start();
  EXPECT_EQ(world.Run("return Load('texts', 'mod%x', true).bytes"), "return 1");
  EXPECT_EQ(Load("texts", "mod%x.png", true).m_texture->Name(), "mod%x.png");
  EXPECT_EQ(Load("texts", "bad.png", true).m_texture, nullptr);
  // The ".bytes" inside the name decides the type, not the ".txt" at its end.
  EXPECT_EQ(Load("texts", "game.bytes.txt", true).m_asset_type, AssetType::BYTES);
  EXPECT_EQ(Load("texts", "unknown.txt", true).bytes(), std::nullopt);
  // Neither the unreadable picture nor the unknown name may leave a download behind.
  EXPECT_FALSE(Update::IsBusy());
}

TEST_F(UpdateTest, TheSchedulerOrdersByPriorityAndSizeAndKeepsItsLimits) {
  // With the priorities below, the queue must read d, b, c, e, a. Among those with priority 10, d
  // has 1 KB, b 6 MB and c 8 MB; among those with 0, e has 100 bytes and a 900. The higher
  // priority goes first, then the smaller size.
  for (const auto& [name, size] : {std::pair{"a", 900}, {"b", 6 << 20}, {"c", 8 << 20}, {"d", 1024}, {"e", 100}}) {
    content.Serve("big/" + std::string(name) + "---.option", std::string(size, 'x'));
  }
  content.Start();
  // The comparison yields 1 for b, so its answer stays one byte short and its transfer remains
  // open. The other files get 0 and arrive whole.
  content.SetFault(
      [](const std::string& path, HttpResponse& response) { response.missingBytes = path.starts_with("/big/b"); });
  for (const auto& [name, priority] : {std::pair{"a", 0}, {"b", 10}, {"c", 10}, {"d", 10}, {"e", 0}}) {
    // With true as the third argument the question also queues a missing file, at the given
    // priority. With false, as further down, it only asks.
    Update::IsAssetDownloaded("big", name, true, priority);
  }
  EXPECT_EQ(Names(AssetDownloadManager::WaitList()), "dbcea");
  // Each call starts one transfer at most: first d, then b.
  AssetDownloadManager::ProcessAssetsWait2Downloading();
  EXPECT_EQ(Names(AssetDownloadManager::DownloadingList()), "d");
  AssetDownloadManager::ProcessAssetsWait2Downloading();
  EXPECT_EQ(Names(AssetDownloadManager::DownloadingList()), "db");

  // While the large b is open, c has to wait in spite of its higher priority, and the small e and
  // a go past it. If c blocked the queue, this wait wouldn't end.
  content.StepUntil([] { return Update::IsAssetDownloaded("big", "a", false); });
  EXPECT_TRUE(Update::IsAssetDownloaded("big", "e", false));
  EXPECT_EQ(Names(AssetDownloadManager::DownloadingList()), "b");
  EXPECT_EQ(Names(AssetDownloadManager::WaitList()), "c");
}

TEST_F(UpdateTest, AnAssetIsQueuedOnce) {
  for (const std::string name : {"x", "yy"}) content.Serve("texts/" + name + "---.option", name);
  content.Ship("texts/here", "here");
  content.Start();
  Update::InitDownLoadSize();
  const AssetInfoPtr x = Update::GetAssetInfo("texts", "x"), y = Update::GetAssetInfo("texts", "yy");
  const AssetInfoPtr here = Update::GetAssetInfo("texts", "here");
  // "here" is shipped and already on the device, so it is not queued. x and yy are, in the order
  // of their sizes.
  for (const AssetInfoPtr& asset : {x, y, here}) Update::TryDownLoadAsset(asset, 0, true, true);
  // Asking again with priority 5 leaves both the number of entries and their order as they were.
  // The request with 20 below moves yy to the front, still as a single entry.
  Update::IsAssetDownloaded("texts", "yy", true, 5);
  EXPECT_EQ(Names(AssetDownloadManager::WaitList()), "xyy");
  Update::TryDownLoadAsset(y, 20, true, true);
  EXPECT_EQ(Names(AssetDownloadManager::WaitList()), "yyx");
  AssetDownloadManager::ProcessAssetsWait2Downloading();
  // yy is being downloaded by now. Another request, whatever its priority, must not put it back
  // into the waiting list.
  Update::TryDownLoadAsset(y, 30, true, true);
  EXPECT_EQ(Names(AssetDownloadManager::WaitList()), "x");
  int64_t done, total;
  Update::GetUpdateProgress(done, total);
  // x has 1 byte and yy has 2. The total would be higher if the repeated requests for yy had been
  // counted.
  EXPECT_EQ(total, 3);
}

TEST_F(UpdateTest, FromItsFifthAttemptOnAFileIsAskedForAtBothAddressesInTurn) {
  content.Serve("ui/ui/shop.assetbundle---.force.option/shop.txt", "shop");
  // Flipping the last bit keeps the length right and the digest wrong, so the fault shows only
  // when the whole file is there. The package's own archive has no "shop" in its path and passes.
  content.SetFault([](const std::string& path, HttpResponse& response) {
    if (path.find("shop") != path.npos) response.body.back() ^= 1;
  });
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  content.StepUntil(Update::IsFinishedBaseUpdate);
  Update::CheckBaseFile();
  // Attempts 1 to 4 go to the primary address, 5 to the backup, 6 to the primary and 7 to the
  // backup. The backup's second request is thus the seventh attempt.
  content.StepUntil([&] { return content.backup.Requests().size() >= 2; });
  // One request for the package, four attempts in a row, and the sixth attempt.
  ASSERT_EQ(content.primary.Requests().size(), 1u + 4 + 1);
  const AssetInfoPtr shop = Update::GetAssetInfo("ui", "ui%shop.assetbundle");
  // The % in the asset's name has to be escaped as %25 in the address, or a server would take it
  // for the start of an escape sequence.
  EXPECT_EQ(content.primary.Requests()[1].path,
            "/ui/ui%25shop.assetbundle---.force.option." + std::to_string(shop->m_timestamp));
  EXPECT_FALSE(Files::Exists(Update::GetAssetFullName(*shop)));
  EXPECT_GE(CountLines(world, "md5 need:" + shop->m_md5), 5);
}

TEST_F(UpdateTest, ADeadPrimaryAddressIsLeftForTheBackup) {
  ServeNewTexts();
  content.url = ClosedAddress();
  content.Start();
  EXPECT_EQ(TextOf("a.txt"), "new a");
  // The refused connection is logged once; the next attempt already goes to the backup.
  EXPECT_EQ(CountLines(world, "download fail"), 1);
}

TEST_F(UpdateTest, ABackupThatLacksAFileSendsItBackToTheFirstAddress) {
  const HttpServer backup([](const HttpRequest&) { return HttpResponse{404}; });
  ServeNewTexts();
  // The counter lives in the lambda, which has to be mutable for that. The first answer breaks off
  // after four bytes, the backup then answers 404, and the third attempt finds the first address
  // in order.
  content.SetFault([attempt = 0](const std::string&, HttpResponse& response) mutable {
    if (++attempt == 1) response = {.body = "half", .missingBytes = 9, .closesEarly = true};
  });
  content.Publish();
  // Changed after Publish, which writes the addresses into the meta, and before LoadMeta, which
  // reads them.
  SvrMetaManager::GetMetaData().SetField("url_bak", JSONObject::StringJson(backup.Address("")));
  content.Restart();
  Update::LoadMeta();
  content.StepUntil(Update::IsFinishedBaseUpdate);
  EXPECT_EQ(backup.Requests().size(), 1u);
}

TEST_F(UpdateTest, ASilentAddressCostsOneWaitForAllFilesAndIsTriedAgainByOne) {
  // Atomic because the server's handler reads it while the test changes it.
  std::atomic<bool> isSilent = true;
  // While silent, the server announces a byte that doesn't come. Later it redirects to the primary
  // server, so it can count requests without having any content.
  const HttpServer first([&](const HttpRequest& request) {
    if (isSilent) return HttpResponse{.missingBytes = 1};
    return HttpResponse{.status = 302, .headers = "Location: " + content.primary.Address(request.path) + "\r\n"};
  });
  for (const std::string package : {"one", "two", "three", "four"}) content.Serve(package + "/a.txt", package);
  for (int file = 0; file < 6; ++file) content.Serve("one/" + std::to_string(file) + "---.option", "later");
  content.url = first.Address("");
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  // Two transfers run at once, so two of the four packages meet the silence. After seven frames of
  // a second they give up, and all four packages must come from the other address without a
  // further request here.
  content.StepUntil([&] { return first.Requests().size() == 2; });
  world.Step(7, 1);
  content.StepUntil(Update::IsFinishedBaseUpdate);
  EXPECT_EQ(first.Requests().size(), 2u);

  Update::CheckBaseFile();
  const auto fetch = [](std::initializer_list<const char*> names) {
    for (const char* name : names) Update::IsAssetDownloaded("one", name);
  };
  // One long frame ends the time for which the address is avoided. Of the three files that follow,
  // a single one may try it, which makes the third request.
  world.Step(1, 601);
  fetch({"0", "1", "2"});
  // The others have theirs by then.
  content.StepUntil([&] {
    return first.Requests().size() == 3 && AssetDownloadManager::GetWaitDownloadCount() == 0 &&
           AssetDownloadManager::DownloadingList().size() == 1;
  });
  // The file that made the trial is still waiting for its first byte. It needs the usual seven
  // frames before it turns to the backup, while the address stays avoided for the others.
  world.Step(7, 1);
  content.FinishDownloads();
  EXPECT_EQ(first.Requests().size(), 3u);

  isSilent = false;
  // This time the trial succeeds: file 3 makes the fourth request. The address then counts as good
  // again, so files 4 and 5 both use it, without another pause, which gives six.
  world.Step(1, 601);
  fetch({"3"});
  content.FinishDownloads();
  fetch({"4", "5"});
  content.FinishDownloads();
  EXPECT_EQ(first.Requests().size(), 6u);
}

TEST_F(UpdateTest, AnOverloadedAddressIsLeftForTheOtherByAllFiles) {
  const HttpServer first([](const HttpRequest&) { return HttpResponse{503}; });
  for (const std::string package : {"one", "two", "three", "four"}) content.Serve(package + "/a.txt", package);
  content.url = first.Address("");
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  content.StepUntil(Update::IsFinishedBaseUpdate);
  EXPECT_LE(first.Requests().size(), 2u);  // two at once
}

// A server may just be slow: nobody is locked out because its first byte takes a while.
TEST_F(UpdateTest, PatienceGrowsWhileBothAddressesAreSilentUntilFilesArriveQuickly) {
  ServeNewTexts();
  // Applies to both servers, so changing the address doesn't help, and the updater can't tell a
  // dead server from a slow one.
  content.SetFault([](const std::string&, HttpResponse& response) { response = {.missingBytes = 1}; });
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  const auto requests = [&] { return content.primary.Requests().size() + content.backup.Requests().size(); };
  // Measures one stall. It waits for a request that wasn't there before, then steps second by
  // second until another timeout is logged. The limit of 100 keeps the test from hanging if no
  // timeout comes. "seen" is kept from call to call, so each call measures the next attempt.
  auto secondsOfStall = [&, seen = size_t{0}]() mutable {
    content.StepUntil([&] { return requests() > seen; });
    seen = requests();
    const int stalls = CountLines(world, "Time Out Download");
    int seconds = 0;
    for (; CountLines(world, "Time Out Download") == stalls && seconds < 100; ++seconds) world.Step(1, 1);
    return seconds;
  };
  std::vector<int> seconds;
  for (int stall = 0; stall < 7; ++stall) seconds.push_back(secondsOfStall());
  // Each address first gets a wait of 7 seconds. Then the wait without its last second doubles,
  // 12, 24 and 48, and stays at 60.
  EXPECT_THAT(seconds, ElementsAre(7, 7, 13, 25, 49, 61, 61));
  // The seven attempts alternate between the addresses: four here and three at the backup.
  EXPECT_EQ(content.primary.Requests().size(), 4u);

  content.SetFault({});
  content.StepUntil(Update::IsFinishedBaseUpdate);
}

TEST_F(UpdateTest, WhileNoServerCanBeReachedOneTransferStartsASecond) {
  ServeNewTexts();
  content.url = ClosedAddress();
  content.Publish();
  // The backup gets the same closed address, after Publish has written the meta, so that no
  // attempt can succeed.
  SvrMetaManager::GetMetaData().SetField("url_bak", JSONObject::StringJson(content.url));
  content.Restart();
  Update::LoadMeta();
  const auto failures = [this] { return CountLines(world, "Fail Download"); };
  content.StepUntil(AssetDownloadManager::IsInOutage);
  const int before = failures();
  // Five seconds of game time in frames of a tenth. The pause in each frame is real time, because
  // a refusal comes from the operating system and not from the game's clock.
  for (int seconds = 1; seconds <= 5; ++seconds) {
    for (int frame = 0; frame < 10; ++frame) {
      world.Step(1, 0.1);
      std::this_thread::sleep_for(std::chrono::milliseconds(10));  // in which the connection is refused
    }
  }
  // About one failure a second is expected over five seconds. The bounds leave room for an attempt
  // that falls on either edge. Many more would mean that failed transfers are restarted without a
  // pause.
  EXPECT_GE(failures(), before + 3);
  EXPECT_LE(failures(), before + 6);

  // Put directly into the catalogue, because the meta is already loaded and would not be read
  // again. The queued package must use the new address at its next attempt.
  Assets::Catalogue::Current().packageUrls.backup = content.backup.Address("");
  world.Step(1, 1);
  content.StepUntil(Update::IsFinishedBaseUpdate);
}

TEST_F(UpdateTest, CutEndlessAndRefusedAnswersAreFetchedAgain) {
  ServeNewTexts();
  // Three bad answers in a row for the same archive: one that ends too early, one that goes on
  // without an end, and an error whose body has no end either. The client has to break off the
  // last two itself. The fourth answer is good, hence three failures.
  content.SetFault([attempt = 0](const std::string&, HttpResponse& response) mutable {
    ++attempt;
    if (attempt == 1) response = {.body = "half", .missingBytes = 9, .closesEarly = true};
    if (attempt == 2) response.isEndless = true;
    if (attempt == 3) response = {.status = 500, .body = "no", .isEndless = true};
  });
  content.Start();
  EXPECT_EQ(TextOf("a.txt"), "new a");
  EXPECT_EQ(CountLines(world, "Fail Download:texts.1.zip"), 3);
}

TEST_F(UpdateTest, ATransferThatBrokeOffGoesOnWhereItStopped) {
  // The second round needs another text, as the first has already stored "new a" and nothing would
  // be fetched.
  for (const bool knowsRanges : {true, false}) {
    const std::string text = knowsRanges ? "new a" : "newer a";
    content.Serve("texts/a.txt", text);
    content.SetFault([=, attempt = 0](const std::string&, HttpResponse& response) mutable {
      constexpr size_t kSent = 20;
      // The first answer delivers 20 bytes and breaks off. The second, a 503, must not cost the
      // part that is already there. The third is either a 206 with the bytes from 20 on, which are
      // appended, or the whole file, for which the first 20 have to be dropped.
      if (++attempt == 1) {
        response = {.body = response.body.substr(0, kSent), .missingBytes = 9, .closesEarly = true};
      } else if (attempt == 2) {
        response = {503};
      } else if (knowsRanges) {
        response = {.status = 206, .body = response.body.substr(kSent)};
      }
    });
    content.Start();
    EXPECT_EQ(TextOf("a.txt"), text);
  }
  // Two failed attempts in each of the two rounds. That no digest was wrong shows that the parts
  // were joined at the right place.
  EXPECT_EQ(CountLines(world, "Fail Download"), 4);
  EXPECT_EQ(CountLines(world, "md5 need:"), 0);
}

TEST_F(UpdateTest, WhatIsRefusedIsFetchedAgainAfterAGrowingPause) {
  for (const bool isMissing : {false, true}) {
    ServeNewTexts();
    // One round spoils the last byte, the other answers 404. Both have to lead to the same pauses.
    content.SetFault([=](const std::string&, HttpResponse& response) {
      isMissing ? void(response = {.status = 404, .body = "no"}) : void(response.body.back() ^= 1);
    });
    content.Publish();
    content.Restart();
    Update::LoadMeta();
    std::vector<int> seconds;
    const auto requests = [&] { return content.primary.Requests().size() + content.backup.Requests().size(); };
    size_t seen = requests();
    const double begin = Engine::Clock::AwakeTime();
    // Notes the seconds since the start at which each request came, at whichever address. The
    // pauses between them are 1, 2, 4, 8, 16, 32, 60 and 60, so they double up to a minute.
    while (seconds.size() < 9) {
      content.StepUntil([&] { return requests() > seen; });
      seen = requests();
      seconds.push_back(static_cast<int>(std::lround(Engine::Clock::AwakeTime() - begin)));
    }
    EXPECT_THAT(seconds, ElementsAre(0, 1, 3, 7, 15, 31, 63, 123, 183));

    // A new meta may have cured it.
    content.SetFault({});
    content.Serve("texts/a.txt", "newest a");
    content.Publish();
    Update::LoadMeta();
    // The last pause had grown to a minute. A new meta must start the package afresh, so the fetch
    // has to be over within a second of game time.
    const double cured = Engine::Clock::AwakeTime();
    content.StepUntil(Update::IsFinishedBaseUpdate);
    EXPECT_LT(Engine::Clock::AwakeTime() - cured, 1);
    Update::CheckBaseFile();
    EXPECT_EQ(TextOf("a.txt"), "newest a");
    content.Serve("texts/a.txt", "old a");
  }
}

TEST_F(UpdateTest, AStalledTransferIsCancelledAfterAWindowWithoutBytes) {
  ServeNewTexts();
  content.SetFault([attempt = 0](const std::string&, HttpResponse& response) mutable {
    if (++attempt == 1) response = {.body = "some", .missingBytes = 9};
  });
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  // The four bytes of "some" must have arrived before time is stepped. Until its first byte a
  // transfer is subject to the shorter wait of seven seconds, as other tests show.
  content.StepUntil([] { return AssetDownloadManager::GetDownloadingSize() == 4; });
  Engine::ClockControl::SetUtcMilliseconds(0);  // setting the calendar back changes nothing
  // Thirteen seconds without a byte are still tolerated, and the fourteenth ends the transfer.
  world.Step(13, 1);
  EXPECT_EQ(CountLines(world, "Time Out Download"), 0);
  world.Step(1, 1);
  EXPECT_EQ(CountLines(world, "[Download]Time Out Download:texts.1.zip, cost time:14"), 1);
  content.StepUntil(Update::IsFinishedBaseUpdate);
}

TEST_F(UpdateTest, ATransferIsNotGivenUpBecauseTheGameStoodStill) {
  ServeNewTexts();
  content.SetFault([](const std::string&, HttpResponse& response) { response = {.missingBytes = 1}; });
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  content.StepUntil([&] { return content.primary.Requests().size() == 1; });
  // A single frame of ten minutes, as after the game was suspended. It must weigh no more than a
  // short frame: with the five that follow it makes six, and the seventh brings the timeout, just
  // as with frames of one second.
  world.Step(1, 600);
  world.Step(5, 1);
  EXPECT_EQ(CountLines(world, "Time Out Download"), 0);
  world.Step(1, 1);
  EXPECT_EQ(CountLines(world, "Time Out Download"), 1);
}

TEST_F(UpdateTest, AReloadCancelsItsTransfersAndAddsNoSecondHelper) {
  ServeNewTexts();
  // Everything but one byte is sent, so the reload finds a transfer that has data and can't end by
  // itself.
  content.SetFault([](const std::string&, HttpResponse& response) { response.missingBytes = 1; });
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  content.StepUntil([] { return AssetDownloadManager::GetDownloadingSize() > 0; });
  content.SetFault(nullptr);
  content.Update();
  EXPECT_EQ(CountLines(world, "download cancel!"), 1);
  // The reload must go on with the helper that exists. A second one would process the same queue
  // alongside it.
  EXPECT_EQ(world.CountOf<AssetDownloadHelper>(), 1);
  EXPECT_EQ(TextOf("a.txt"), "new a");
}

TEST_F(UpdateTest, AFullDiskIsToldAndLeavesTheOldContent) {
  content.Serve("texts/a.txt", "second a");
  content.Start();
  ServeNewTexts();
  content.Publish();
  // The fixture's listener merely counts. This one tells the updater, which then stops its
  // downloads.
  MsgManager::AddListener("system:action_disk_full", MsgManager::Listener(Update::SetDiskFull));
  // While the archive is downloaded, and while its second file is unpacked.
  for (const std::string file : {"texts/texts.1.zip.cdel", "texts/b.txt.cdel"}) {
    diskFullMessages = 0;
    content.Restart();
    Files::Delete(InStore(file));
    FillDiskAt(InStore(file));
    Update::LoadMeta();
    content.StepUntil([&] { return diskFullMessages > 0; });
    content.StepUntil([&] { return CountLines(world, "[Download] Thread Stop") > 0; });
    EXPECT_FALSE(Update::IsFinishedBaseUpdate());
    // a.txt was unpacked before b.txt failed in the second round. Its temporary file has to go
    // too, or half a version would stay behind.
    EXPECT_FALSE(Files::Exists(InStore("texts/a.txt.cdel")));
    // "second a" comes from the store and "old b" from the program: what was in use before the
    // failed update.
    EXPECT_EQ(TextsOffline(), "second a, old b") << file;
    Files::Delete(InStore(file));
    // The wait for "Thread Stop" above counts log lines, so those of this round must not be there
    // in the next.
    world.log.Clear();
  }
  content.Update();
  EXPECT_EQ(TextsOffline(), "new a, new b");
}

TEST_F(UpdateTest, ABadArchiveFailsAsAWhole) {
  content.Publish();
  // b.txt is listed twice with different features, though both entries would be stored as the same
  // file.
  const std::string list =
      ListOf(Item("a.txt---", "new a") + "," + Item("b.txt---", "new b") + "," + Item("b.txt---.force", "new b"));
  // In order: a file whose digest differs although its size fits, a file that isn't listed, a path
  // that leaves the package's folder, two entries for one file, a list that can't be read, and no
  // list at all. a.txt is good in each of them.
  const std::vector<std::pair<std::string, std::string>> archives[] = {
      {{"op_texts.json", list}, {"a.txt---", "new a"}, {"b.txt---", "wrong"}},
      {{"op_texts.json", list}, {"a.txt---", "new a"}, {"unlisted.txt---", "x"}},
      {{"op_texts.json", list}, {"a.txt---", "new a"}, {"../b.txt---", "new b"}},
      {{"op_texts.json", list}, {"a.txt---", "new a"}, {"b.txt---", "new b"}, {"b.txt---.force", "new b"}},
      {{"op_texts.json", "no JSON"}, {"a.txt---", "new a"}},
      {{"a.txt---", "new a"}},
  };
  for (const auto& archive : archives) {
    ServeArchive(archive);
    content.Restart();
    world.log.Clear();
    Update::LoadMeta();
    // The second download shows that the first archive was refused and the package asked for
    // again.
    content.StepUntil([&] { return CountLines(world, "download url") >= 2; });
    EXPECT_EQ(TextsOffline(), "old a, old b") << archive.back().first;
    // a.txt was good by itself, yet it must be neither in its place nor under a temporary name. An
    // archive is taken as a whole or not at all.
    EXPECT_THAT(Files::ListFiles(InStore("texts"), ".txt"), IsEmpty());
    EXPECT_THAT(Files::ListFiles(InStore("texts"), ".txt.cdel"), IsEmpty());
  }
}

TEST_F(UpdateTest, UnusableNamesAndItemsAreLeftOutAndTheRestGoesOn) {
  content.Publish();
  // Apart from a.txt no item can be used: one lacks the "---", two have names that lead out of the
  // folder, and one has a negative size.
  const std::string list =
      ListOf(Item("a.txt---", "new a") + "," + Item("plain.txt", "x") + "," + Item("..---.force", "x") + "," +
             Item("../up---.force", "x") + "," + Item("minus---.force", "x", -1));
  // plain.txt is in the archive as well. An item that was left out of the list must not make the
  // archive fail, unlike a file that the list doesn't mention.
  ServeArchive({{"op_texts.json", list}, {"a.txt---", "new a"}, {"plain.txt", "x"}});
  const JSONObject packages = SvrMetaManager::GetMetaData().GetField("pkg");
  packages.AddField("../outside", JSONObject(packages.GetField("texts").print()));
  content.Update();
  EXPECT_THAT(Update::GetSvrFileList().Keys(), ElementsAre("texts"));
  EXPECT_THAT(Update::GetSvrFileList().At("texts").Keys(), ElementsAre("texts.1.zip", "a.txt"));
  EXPECT_EQ(TextOf("a.txt"), "new a");
  // Four items and the package "../outside" make five.
  EXPECT_EQ(CountLines(world, "is refused") + CountLines(world, "is left out"), 5);
}

TEST_F(UpdateTest, PublishingAgainReplacesOnlyServedFilesThatAreDamaged) {
  content.Publish();
  const std::filesystem::path folder = world.folder / "served/texts";
  const auto before = std::filesystem::file_time_type::clock::now() - std::chrono::hours(1);
  const std::vector<std::string> served = Files::ListFiles(folder);
  ASSERT_EQ(served.size(), 4);  // with the archive
  // As long as "old a", so the size doesn't give the damage away and the content has to be
  // compared.
  Files::Write(folder / served[0], "old ?");
  // An hour back, so that any rewritten file stands out by its time. Just the damaged one may have
  // a new time afterwards.
  for (const std::string& file : served) std::filesystem::last_write_time(folder / file, before);

  content.Publish();
  EXPECT_EQ(Files::ReadText(folder / served[0]), "old a");
  for (const std::string& file : served)
    EXPECT_EQ(std::filesystem::last_write_time(folder / file) == before, file != served[0]) << file;
}

TEST_F(UpdateTest, PublishingWarnsOfALinkToAMissingFile) {
  std::filesystem::create_symlink(world.folder / "nowhere.ttf", world.folder / "packages/texts/font.ttf");
  content.Publish();
  EXPECT_EQ(CountLines(world, "packages/texts/font.ttf\" is left out"), 2);  // of what is shipped and of what is served
}

TEST_F(UpdateTest, AFileOfWhateverNameReachesThePlayerOrIsNotPublished) {
  const char* const good[] = {"op_other.json",  "caf\xc3\xa9.txt",  "a b+c&d.txt", "a%20b.txt",
                              "[a]@b;c=d!.txt", "a:b,c.txt",        ".txt",        "x@y.txt",
                              "line\nend.txt",  "'\"<>|*`$~^{}.txt"};
  // The byte e9 alone is not valid UTF-8 and is refused, while the same letter as c3 a9 is among
  // the good names.
  const char* const bad[] = {"news#1.txt",    "news?.txt",   "op_event.json",  "event.1.zip",
                             "news.txt.cdel", "caf\xe9.txt", "back\\slash.txt"};
  // In an archive, alone, on demand, and with the program.
  for (const std::string source : {"updates", "updates---.force.option", "updates---.option", "packages"}) {
    // Splits a source into its folder and its features. "updates---.option" gives the folder
    // "updates/event/"; "/event/" has 7 characters, so the features start at the length of
    // "updates" and are "---.option". For plain "updates" they are empty.
    const std::string folder = source.substr(0, source.find('-')) + "/event/",
                      features = source.substr(folder.size() - 7);
    // A missing asset gives an empty text, which equals none of the names. Each file contains its
    // own name, so a mix-up between two files shows too.
    const auto load = [](const char* name) {
      return std::string(Engine::TextOf(Load("event", name, true).bytes().value_or(Engine::Bytes())));
    };
    for (const char* name : good) world.Write(folder + name + features, name);
    content.Start();
    // Only queues what comes on demand. The texts are compared after the downloads.
    for (const char* name : good) load(name);
    content.FinishDownloads();
    for (const char* name : good) EXPECT_EQ(load(name), name) << source;
    const size_t requests = content.primary.Requests().size();
    content.Update();
    EXPECT_EQ(content.primary.Requests().size(), requests) << source;
    for (const char* name : bad) {
      world.Write(folder + name + features, name);
      EXPECT_THROW(content.Publish(), Engine::FormatError) << source << name;
      // One bad name stops the whole publication, so it has to go before the next name is tried.
      Files::Delete(world.folder / (folder + name + features));
    }
    Files::Delete(world.folder / folder);
    // Allows the next round to go through the base check again. Once that is marked as over, a
    // newly loaded version isn't put in place.
    BinDatabase::SetLoginOver(false);
  }
  for (const char* name : {"x@y.txt", "x/y.txt"}) content.Ship(std::string("event/") + name, name);
  EXPECT_THROW(content.Publish(), Engine::FormatError);
}

TEST_F(UpdateTest, AMisfitMetaSetsAndQueuesNothing) {
  ServeNewTexts();
  // By its name this package comes after "texts", so a good entry stands before the faulty one. If
  // entries were queued while the meta is still being read, "texts" would already be under way
  // when the fault is found.
  content.Serve("zlast/c.txt", "c");
  // The values are JSON text. 4294967296 is 2^32, one more than 32 bits can hold; 12 is a number
  // where ts has to be a string, and "x" is a string that isn't a number.
  const std::pair<const char*, const char*> faults[] = {{"size", "-1"},  {"size", "4294967296"}, {"ts", "12"},
                                                        {"ts", "\"x\""}, {"op_md5", "null"},     {"md5", "5"}};
  for (const auto& [member, value] : faults) {
    content.Publish();
    content.Restart();
    SvrMetaManager::GetMetaData().GetField("pkg").GetField("zlast").SetField(member, JSONObject(value));
    EXPECT_THROW(Update::LoadMeta(), Engine::FormatError) << member;
    EXPECT_FALSE(Update::IsBusy());
    EXPECT_TRUE(Update::GetSvrFileList().IsEmpty());
  }
}

TEST_F(UpdateTest, ThePackageRecordHasTheEntryThatWasQueued) {
  ServeNewTexts();
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  // Published while the earlier version is still queued, so the meta now differs from what is
  // being fetched.
  content.Serve("texts/a.txt", "newest a");
  content.Publish();
  content.StepUntil(Update::IsFinishedBaseUpdate);
  Update::CheckBaseFile();
  EXPECT_EQ(TextOf("a.txt"), "new a");
  // If the package had been recorded with the entry of the newer meta, this update would take it
  // for current and "newest a" would not arrive.
  content.Update();
  EXPECT_EQ(TextOf("a.txt"), "newest a");
}

TEST_F(UpdateTest, AnInterruptedUpdateFetchesNoPackageTwice) {
  ServeNewTexts();
  content.Serve("texts/zipped.txt---.zip", "zipped");
  content.Serve("other/c.txt", "c");
  // Counts the requests of one package by the start of their path, as the other package makes
  // requests of its own in the same test.
  const auto requestsFor = [this](std::string_view package) {
    const auto isForPackage = [&](const HttpRequest& request) { return request.path.starts_with(package); };
    const std::vector<HttpRequest> requests = content.primary.Requests();
    return std::ranges::count_if(requests, isForPackage);
  };
  for (const bool isShipped : {true, false}) {
    // "other" is refused, so the update can't finish, while "texts" comes through.
    content.SetFault([](const std::string& path, HttpResponse& response) {
      if (path.starts_with("/other")) response = {404};
    });
    content.Publish();
    // In the second round nothing is shipped, so the package must hold together without the files
    // of the program.
    if (!isShipped) Files::Delete(Update::ASSETS_RELEASE_PATH());
    const auto before = requestsFor("/texts");
    content.Restart();
    Update::LoadMeta();
    content.StepUntil([] { return Files::Exists(InStore("texts/op_texts.json")); });
    EXPECT_THAT(Files::ReadText(InStore("update_info_file_utility.json")), HasSubstr("zipped.txt"));  // it may end now
    content.StepUntil([] { return !Update::IsBusy(); });  // the other package waits after its refusal
    content.SetFault({});
    content.Update();
    // One request in the interrupted run and none in the run that completes it.
    EXPECT_EQ(requestsFor("/texts"), before + 1) << isShipped;
    EXPECT_EQ(TextOf("a.txt") + TextOf("b.txt") + TextOf("zipped.txt"), "new anew bzipped");
    EXPECT_EQ(TextsOffline(), "new a, new b");
    Update::UnInit();
    // Empties the store so that the second round has to fetch again. UnInit comes first, so that
    // the manager no longer holds the records of the files being removed.
    Files::Delete(InStore(""));
  }
}

TEST_F(UpdateTest, AStartWithoutAServerAmidAnUpdateLetsNoPackageBeFetchedAgain) {
  ServeNewTexts();
  content.Serve("other/c.txt", "c");
  content.Start();
  content.Serve("texts/a.txt", "newer a");
  content.Publish();
  // Stops after the package has been downloaded and before the base check, which is the middle of
  // an update.
  content.Restart();
  Update::LoadMeta();
  content.StepUntil(Update::IsFinishedBaseUpdate);
  const size_t requests = content.primary.Requests().size();
  EXPECT_EQ(TextsOffline(), "old a, old b");  // the version before isn't whole any more
  // The offline start fell back to the shipped texts but must have kept the downloaded package.
  // The update then finishes without a single request.
  content.Update();
  EXPECT_EQ(TextOf("a.txt") + Load("other", "c.txt", true).text(), "newer ac");
  EXPECT_EQ(content.primary.Requests().size(), requests);
}

// The game was closed, or has loaded again, between two of the new version's packages. The server has withdrawn it
// since.
TEST_F(UpdateTest, AVersionThatWasTakenInPartIsReplacedByTheOneBefore) {
  content.Serve("texts/a.txt", "first a");
  content.Start();
  // Kept as text, because the next Publish replaces the meta. Setting it again plays the server's
  // withdrawal.
  const std::string before = SvrMetaManager::GetMetaData().print();
  content.Serve("texts/a.txt", "second a");
  content.Publish();
  content.Restart();
  Update::LoadMeta();
  content.StepUntil(Update::IsFinishedBaseUpdate);
  SvrMetaManager::SetMetaData({before.begin(), before.end()});
  content.Update();
  // Scripts are read without waiting for a download.
  ASSERT_TRUE(Update::GetAssetInfo("texts", "a.txt")->IsOnDevice());
  EXPECT_EQ(TextOf("a.txt"), "first a");
}

// Its meta calls content of its own by the digest of the genuine one.
TEST_F(UpdateTest, WhatAForgerHasLeftIsReplaced) {
  ServeNewTexts();
  content.Publish();
  const std::string genuine = SvrMetaManager::GetMetaData().print();
  const auto entry = [] { return SvrMetaManager::GetMetaData().GetField("pkg").GetField("texts"); };
  const std::string name = entry().GetField("op_md5").str();
  ServeArchive({{"op_texts.json", ListOf(Item("a.txt---", "forged", 6))}, {"a.txt---", "forged"}});
  // ServeArchive has set both digests to those of the forged archive. Putting the genuine op_md5
  // back makes this version look like the genuine one, while md5 still fits the file that is sent.
  entry().SetField("op_md5", JSONObject::StringJson(name));
  content.Update();
  EXPECT_EQ(TextOf("a.txt"), "forged");

  SvrMetaManager::SetMetaData({genuine.begin(), genuine.end()});
  // The op_md5 on record equals the genuine one, so comparing that value alone would keep the
  // forged text.
  content.Update();
  EXPECT_EQ(TextOf("a.txt") + ", " + TextOf("b.txt"), "new a, new b");
  const size_t requests = content.primary.Requests().size();
  content.Update();
  EXPECT_EQ(content.primary.Requests().size(), requests);
}

// Their record could be one of an older program.
TEST_F(UpdateTest, AScriptThatAnotherOneHasReplacedIsFetchedAgain) {
  for (const std::string key : {"plain.txt---", "zipped.txt---.zip"}) {
    content.Serve("lua/" + key, "genuine");
    content.Start();
    const std::string record = InStore("asset_info_file_utility.json");
    const std::string file = InStore("lua/" + key.substr(0, key.find("---")));
    ASSERT_EQ(Files::ReadText(file), "genuine");
    TestContent::Restart();  // folds the record of new files into the other one
    Update::UnInit();
    const std::string stored = CFileUtil::LoadDecryptString(record);
    // With the time at 0 the record no longer fits the file on the disk. The new text has as many
    // letters as "genuine", so its size says nothing.
    CFileUtil::SaveDecryptString(std::regex_replace(stored, std::regex("\"time\":[0-9]+"), "\"time\":0"), record);
    Files::Write(file, "forged!");
    content.Start();
    EXPECT_EQ(Files::ReadText(file), "genuine") << key;
  }
}

// Its scripts run once, and write the store and its records so that all would stay for the genuine server, too.
TEST_F(UpdateTest, WhatAHostileScriptHasWrittenIsReplaced) {
  for (const std::string source :
       {"lua/plain.txt---", "lua/zipped.txt---.zip", "news/plain.txt---", "news/large.txt---"}) {
    const std::string path = source.substr(0, source.find("---")), package = path.substr(0, path.find('/'));
    const bool isLarge = path == "news/large.txt";
    // The forged text has the length of the genuine one. Sizes fit in each case, and only the
    // content differs.
    const std::string genuine = isLarge ? Noise(200'000) : "genuine", forged(genuine.size(), '!');
    content.Serve(source, genuine);
    content.Start();
    // First just the stored time is adapted to the forged file. In the second round its digest
    // also replaces the genuine one, in the list and in the record of files, so that the two agree
    // with each other.
    for (const bool forgesList : {false, true}) {
      TestContent::Restart();
      Update::UnInit();
      Files::Write(InStore(path), forged);
      const std::string list = Files::ReadText(InStore("svr_file_list_utility.json"));
      // The list is keyed by package and then by the name with its features. For
      // "lua/plain.txt---" these are "lua" and "plain.txt---".
      const std::string digest =
          Engine::FromJson<SvrFileDict>(list).pkg._Dict().At(package)._Dict().At(source.substr(package.size() + 1)).md5;
      const std::string time = "\"time\":" + std::to_string(Assets::StoredTime(InStore(path)));
      std::string files = Files::ReadText(InStore("asset_info_file_utility.json"));
      EXPECT_THAT(files, HasSubstr(digest));
      files = std::regex_replace(files, std::regex("\"time\":[0-9]+"), time);
      if (forgesList) {
        files = Engine::Replace(files, digest, GetMd5(forged));
        Files::Write(InStore("svr_file_list_utility.json"), Engine::Replace(list, digest, GetMd5(forged)));
      }
      Files::Write(InStore("asset_info_file_utility.json"), files);
      content.Update();
      if (isLarge) {  // it may wait for its first use
        Update::IsAssetDownloaded("news", "large.txt");
        content.FinishDownloads();
      }
      // Compared inside EXPECT_TRUE so that a failure doesn't print 200,000 bytes of noise.
      EXPECT_TRUE(Files::ReadText(InStore(path)) == genuine) << source << forgesList;
    }
    // The repair must last: if the records stayed in doubt, each later update would fetch the file
    // again.
    const size_t requests = content.primary.Requests().size();
    content.Update();
    EXPECT_EQ(content.primary.Requests().size(), requests) << source;
  }
}

TEST_F(UpdateTest, MissingFilesComeInTheirArchiveWhenThatIsSmaller) {
  ShipNoise();
  content.Serve("texts/later.txt---.option", "later");
  for (const char* name : {"c.txt", "d.txt"}) content.Serve(std::string("texts/") + name, name);
  content.Start();
  // Each request counts as 100 KB, and the optional file is in no archive.
  const std::pair<std::vector<const char*>, const char*> cases[] = {{{"c.txt"}, "/texts/c.txt---."},
                                                                    {{"c.txt", "d.txt"}, "/texts/texts.1.zip."}};
  for (const auto& [lost, request] : cases) {
    for (const char* name : lost) Files::Delete(InStore(std::string("texts/") + name));
    const size_t requests = content.primary.Requests().size();
    content.Update();
    // One request in both cases. A single missing file is fetched alone; for two, the archive
    // replaces two requests.
    ASSERT_EQ(content.primary.Requests().size(), requests + 1);
    EXPECT_THAT(content.primary.Requests().back().path, testing::StartsWith(request));
    EXPECT_EQ(TextOf("c.txt") + TextOf("d.txt"), "c.txtd.txt");
  }
}

TEST_F(UpdateTest, AFolderInThePlaceOfARecordIsReplaced) {
  ServeNewTexts();
  content.Start();
  for (const char* record : {"asset_info_pkg.json", "svr_file_list_utility.json", "asset_info_file_utility.json",
                             "update_info_file_utility.json"}) {
    Update::UnInit();
    Files::Delete(InStore(record));
    // The inner folder makes sure that the record's place is taken by a folder that isn't empty,
    // which a simple file removal can't clear.
    Files::CreateFolder(InStore(record) + "/inner");
    content.Update();
    const size_t requests = content.primary.Requests().size();
    // The first update may fetch again, as a record was lost. The second must not, which shows
    // that the record could be written in the folder's place.
    content.Update();
    EXPECT_EQ(content.primary.Requests().size(), requests) << record;
    EXPECT_EQ(TextOf("a.txt"), "new a");
  }
}

// They may call a version whatever they like.
TEST_F(UpdateTest, AVersionOfAnotherPublisherIsFetchedOnceUnlessItsListIsDamaged) {
  const std::string list = "svr_file_list_utility.json", record = "asset_info_pkg.json";
  content.Publish();
  ServeArchive({{"op_texts.json", ListOf(Item("a.txt---", "new a"))}, {"a.txt---", "new a"}});
  // Runs one update and returns how many requests it made. The text is checked each time, so a
  // count of 0 can't hide missing content.
  const auto requestsOfUpdate = [this] {
    const size_t before = content.primary.Requests().size();
    content.Update();
    EXPECT_EQ(TextOf("a.txt"), "new a");
    return content.primary.Requests().size() - before;
  };
  // Restarts before it edits, so that the records on the disk are complete. The check for the old
  // text guards against a replacement that changes nothing.
  const auto replace = [](const std::string& file, const std::string& from, const std::string& to) {
    TestContent::Restart();
    const std::string text = Files::ReadText(InStore(file));
    EXPECT_THAT(text, HasSubstr(from));
    Files::Write(InStore(file), Engine::Replace(text, from, to));
  };
  EXPECT_EQ(requestsOfUpdate(), 1u);
  EXPECT_EQ(requestsOfUpdate(), 0u);
  // The list now has a digest that fits no file. The package's own entry is unchanged, so the list
  // itself has to be checked for the damage to be found.
  replace(list, GetMd5("new a"), GetMd5("other"));
  EXPECT_EQ(requestsOfUpdate(), 1u);

  // An older program has left the entry beside another version's list.
  replace(record, "\"op_md5\"", "\"unknown\"");
  EXPECT_EQ(requestsOfUpdate(), 1u);

  // An update that ends before its base check goes on.
  ServeArchive({{"op_texts.json", ListOf(Item("a.txt---", "new a") + "," + Item("b.txt---", "new b"))},
                {"a.txt---", "new a"},
                {"b.txt---", "new b"}});
  TestContent::Restart();
  Update::LoadMeta();
  content.StepUntil(Update::IsFinishedBaseUpdate);
  // The package was downloaded before the restart and lacked only its base check, so no request is
  // needed.
  EXPECT_EQ(requestsOfUpdate(), 0u);
  EXPECT_EQ(TextOf("b.txt"), "new b");
}

TEST_F(UpdateTest, AFileThatIsRefusedAgainAndAgainLetsTheNextLoadingTakeItsPackageAnew) {
  // Affects only paths that contain "a.txt". The package's archive has another name and gets
  // through, so the last update succeeds although the fault is still on.
  const auto answerWith = [this](int status) {
    content.SetFault([status](const std::string& path, HttpResponse& response) {
      if (path.find("a.txt") != path.npos) response = {status};
    });
  };
  ShipNoise();
  for (const int refusal : {404, 500}) {
    const std::string text = "new a " + std::to_string(refusal);
    content.Serve("texts/a.txt", text);
    BinDatabase::SetLoginOver(false);
    content.Start();
    // With the noise in the package, a single missing file is fetched alone and not in the
    // archive. That leads to the refusals this test needs.
    Files::Delete(InStore("texts/a.txt"));
    answerWith(503);
    content.Restart();
    Update::LoadMeta();
    Update::CheckBaseFile();
    EXPECT_FALSE(Update::IsFinishedBaseUpdate());
    // The server is overloaded, and whole packages wouldn't help it.
    const int before = CountLines(world, "Fail Download:a.txt");
    content.StepUntil([&] { return CountLines(world, "Fail Download:a.txt") >= before + 7; });
    EXPECT_FALSE(Update::HasDoubts());
    answerWith(refusal);
    // The same file now gets a 404 or a 500 instead of the 503. Repeated refusals of this kind
    // make the manager doubt its package, and the next loading fetches the archive.
    content.StepUntil(Update::HasDoubts);
    content.Update();
    EXPECT_EQ(TextOf("a.txt"), text);
  }
}

// The game was killed when the new version's files had their places and no record yet, and the version was withdrawn.
TEST_F(UpdateTest, ARecordCountsOnlyForTheFileThatItWasMadeFor) {
  for (const std::string features : {"", ".force", ".zip", ".option"}) {
    // The length of the features names the file: 0.txt, 6.txt, 4.txt and 7.txt. The four rounds
    // thus don't touch each other's files.
    const std::string name = std::to_string(features.size()) + ".txt", source = "texts/" + name + "---" + features;
    const auto load = [&] {
      TextOf(name);
      content.FinishDownloads();
      return TextOf(name);
    };
    content.Serve(source, "first");
    content.Start();
    EXPECT_EQ(load(), "first");
    EXPECT_TRUE(Update::SaveLocalAssetsInfo());
    // A copy of the records as they describe "first". Put back later, they stand beside a file
    // that holds "other", which has the same length.
    std::map<std::string, Engine::Bytes> records;
    for (const std::string& record : Files::ListFiles(InStore(""))) records[record] = Files::ReadBytes(InStore(record));

    content.Serve(source, "other");
    content.Start();
    EXPECT_EQ(load(), "other");
    Update::UnInit();
    for (const auto& [record, bytes] : records) Files::Write(InStore(record), bytes);
    content.Serve(source, "first");
    content.Start();
    EXPECT_EQ(load(), "first") << features;
  }
}

TEST_F(UpdateTest, AFileIsTheSameWhateverFeaturesItHas) {
  const std::string forced = "texts/own.txt---.force", optional = "texts/own.txt---.option";
  const auto publish = [&](const std::string& source, const std::string& text) {
    // Removes both variants, since own.txt may be published with one set of features at a time.
    for (const std::string& path : {forced, optional}) Files::Delete(world.folder / ("updates/" + path));
    content.Serve(source, text);
    content.Start();
    TextOf("own.txt");
    content.FinishDownloads();
    return TextOf("own.txt");
  };
  EXPECT_EQ(publish(forced, "first"), "first");
  EXPECT_EQ(publish(optional, "other"), "other");
  EXPECT_EQ(publish(forced, "first"), "first");
  const size_t requests = content.primary.Requests().size();
  EXPECT_EQ(publish(optional, "first"), "first");
  EXPECT_EQ(content.primary.Requests().size(), requests + 1);  // the archive, without the file
}

// An update of the program ships other files, and the server still announces what the old one has shipped.
TEST_F(UpdateTest, AnotherBuildGetsTheFilesThatItLacksAndNoOthers) {
  ShipNoise();
  content.Start();
  const std::string announced = SvrMetaManager::GetMetaData().print();
  EXPECT_EQ(content.primary.Requests().size(), 0u);
  const auto ship = [&](std::string_view text) {
    content.Ship("texts/a.txt", text);
    // Ships the files beside the program without publishing. The meta on the server goes on
    // announcing the earlier ones.
    Assets::Publisher{{world.folder / "packages"}, "", ""}.Ship(Update::ASSETS_RELEASE_PATH());
  };
  ship("new a");
  content.Update();
  EXPECT_EQ(TextOf("a.txt") + TextOf("b.txt"), "old aold b");
  ASSERT_EQ(content.primary.Requests().size(), 1u);
  // Only a.txt differs between this build and the announced version, so it is asked for alone. The
  // noise makes the archive the more expensive choice.
  EXPECT_THAT(content.primary.Requests()[0].path, testing::StartsWith("/texts/a.txt---."));

  content.Publish();
  content.Update();
  EXPECT_EQ(TextOf("a.txt"), "new a");
  SvrMetaManager::SetMetaData({announced.begin(), announced.end()});
  ship("old a");
  content.Update();
  EXPECT_EQ(TextOf("a.txt"), "old a");
  // The old text is shipped again, so it has to be used as it is. The count is still that of the
  // first fetch.
  EXPECT_EQ(content.primary.Requests().size(), 1u);
}

TEST_F(UpdateTest, ContentThatHasMovedIsFetchedFromItsNewAddressAndNotTwice) {
  content.Serve("texts/later.txt---.option", "later");
  ServeNewTexts();
  content.Start();
  const size_t requests = content.primary.Requests().size();
  // The files are the same and only their address changes. What is on the device must not be
  // fetched again, and later.txt, which is not, has to come from the new address.
  content.url = content.backup.Address("");
  content.Publish();
  content.Update();
  EXPECT_EQ(content.backup.Requests().size(), 0u);
  TextOf("later.txt");
  content.FinishDownloads();
  EXPECT_EQ(TextOf("later.txt"), "later");
  EXPECT_EQ(content.primary.Requests().size(), requests);
}

TEST_F(UpdateTest, WhatStandsInThePlaceOfAFileOrOfItsFoldersIsReplaced) {
  ServeNewTexts();
  // The first three places get a folder where a file is needed. For "texts" and for "../..", which
  // is the AssetBundles folder itself, a file stands where a folder is needed.
  for (const std::string place : {"texts/a.txt", "texts/a.txt.cdel", "texts/texts.1.zip.cdel", "texts", "../.."}) {
    content.Publish();
    Update::UnInit();
    Files::Delete(world.folder / "AssetBundles");
    if (place == "texts") {
      world.Write("AssetBundles/Android/online/texts", "a file");
    } else if (place == "../..") {
      world.Write("AssetBundles", "a file");
    } else {
      Files::CreateFolder(InStore(place + "/inner"));
    }
    content.Update();
    EXPECT_EQ(TextOf("a.txt"), "new a") << place;
  }
}

TEST_F(UpdateTest, AfterTheBaseCheckAMetaAsksForAReloadOrFetchesInVain) {
  content.Start();
  ServeNewTexts();
  content.Publish();
  std::string toScripts;
  MsgManager::SetMsgToLuaCbk([&](std::string key, std::string text) { toScripts = key + " " + text; });
  SvrMetaManager::GetMetaData().SetField("reload_flag", 1);
  Update::LoadMeta();
  // With the flag set, the scripts are told to reload and nothing is queued. Without it, further
  // down, the package is downloaded but no text may change under the running game, until the base
  // check is allowed again.
  EXPECT_EQ(toScripts, "user:action_system_reload nothing");
  EXPECT_FALSE(Update::IsBusy());

  SvrMetaManager::GetMetaData().SetField("reload_flag", 0);
  Update::LoadMeta();
  content.StepUntil(Update::IsFinishedBaseUpdate);
  EXPECT_THAT(Files::ListFiles(InStore("texts")), IsEmpty());
  BinDatabase::SetLoginOver(false);
  content.Update();
  EXPECT_EQ(TextOf("a.txt"), "new a");
}

TEST_F(UpdateTest, ARunningGameHearsOnceOfEachVersionThatWouldChangeAnything) {
  int offers = 0;
  MsgManager::SetMsgToLuaCbk([&](std::string, std::string) { ++offers; });
  // Loads the meta as a running game does and returns how many offers it led to. The counter is
  // set back to 0 for the next call.
  const auto push = [&] {
    SvrMetaManager::GetMetaData().SetField("reload_flag", 1);
    Update::LoadMeta();
    return std::exchange(offers, 0);
  };
  const auto withdraw = [](const char* package) { SvrMetaManager::GetMetaData().GetField("pkg").RemoveField(package); };
  content.Serve("event/news.txt", "news");
  content.Start();
  EXPECT_EQ(push(), 0);
  withdraw("texts");  // which is in use as it is shipped
  EXPECT_EQ(push(), 0);
  // Unlike "texts", which is in use as shipped, this package came from the server, so taking it
  // away changes the content. The same meta again is no news.
  withdraw("event");
  EXPECT_EQ(push(), 1);
  EXPECT_EQ(push(), 0);

  ServeNewTexts();
  content.Publish();
  EXPECT_EQ(push(), 1);
  content.url = content.backup.Address("");
  content.Publish();
  // Only the addresses differ from the version offered before, and they change no content.
  EXPECT_EQ(push(), 0);
  BinDatabase::SetLoginOver(false);
  content.Update();
  BinDatabase::SetLoginOver(true);
  EXPECT_EQ(push(), 0);
  withdraw("texts");
  // By now the downloaded texts are in use, so withdrawing the package would bring back the
  // shipped ones. The same step was no change at the beginning.
  EXPECT_EQ(push(), 1);
}

TEST_F(UpdateTest, TheContentHasTheSameVersionWithoutAMeta) {
  const auto load = [this] {
    BinDatabase::SetLoginOver(false);
    content.Restart();
    Update::LoadMeta();
    content.StepUntil(Update::IsFinishedBaseUpdate);
    Update::CheckBaseFile();
    // The version is formed after the base check, from the content that is really in use.
    Update::UpdatePkgVersion();
    return SvrMetaManager::MetaVersion();
  };
  content.Publish();
  const std::string shipped = load();
  EXPECT_EQ(shipped, SvrMetaManager::GetMetaData().GetField("version").str());
  ServeNewTexts();
  content.Publish();
  const std::string updated = load();
  EXPECT_NE(updated, shipped);
  SvrMetaManager::SetMetaData({});
  // Without a meta the version has to come from the device alone. With a.txt gone, the package
  // isn't whole, and both the content and the version go back to the shipped ones.
  EXPECT_EQ(load(), updated);
  Files::Delete(InStore("texts/a.txt"));
  EXPECT_EQ(load(), shipped);
}

TEST_F(UpdateTest, ABackEndWhoseNameIsNotInTheUrlTakesEveryPackage) {
  content.Publish();
  UrlReplaceModel::BACKSTAGE_SELECT = BACKSTAGE_SELECT_TYPE::alpha_dev;
  // The first address contains the name of the selected back end, and the unchanged package is not
  // queued. The second doesn't contain it, so the package is queued although the same files are
  // shipped.
  for (const auto& [url, queued] : {std::pair{"http://x/a_alpha_dev/", 0}, {"http://x/a_op/", 1}}) {
    content.Restart();
    SvrMetaManager::GetMetaData().SetField("url", JSONObject::StringJson(url));
    Update::LoadMeta();
    EXPECT_EQ(AssetDownloadManager::GetWaitDownloadCount(), queued) << url;
  }
  EXPECT_THAT(Update::GetAssetPath(), testing::EndsWith("/AssetBundles/Android/dev/"));
}

TEST_F(UpdateTest, DamagedRecordsCountAsAbsent) {
  ServeNewTexts();
  // The flag tells whether the stored files survive. Only the loss of the package record empties
  // the store; with the others the files stay and are checked again.
  const std::pair<const char*, bool> records[] = {
      {"asset_info_pkg.json", false}, {"svr_file_list_utility.json", true}, {"asset_info_file_utility.json", true}};
  for (const auto& [record, keepsFiles] : records) {
    content.Start();
    content.Restart();
    // JSON that breaks off in the middle, as after an interrupted write.
    Files::Write(InStore(record), "{\"pkg\":{\"texts\":{\"md5\":");
    content.Restart();
    EXPECT_EQ(Files::Exists(InStore("texts/a.txt")), keepsFiles) << record;
    content.Update();
    TextOf("a.txt");
    content.FinishDownloads();
    EXPECT_EQ(TextOf("a.txt"), "new a") << record;
  }
}

// A script can leave a file that takes no place on the disk and hours to read.
TEST_F(UpdateTest, AFileWithoutMeasureKeepsNoStartBusy) {
  ServeNewTexts();
  content.Start();
  for (const char* file : {"asset_info_pkg.json", "svr_file_list_utility.json", "asset_info_file_utility.json",
                           "update_info_file_utility.json", "texts/op_texts.json", "texts/a.txt"}) {
    Update::UnInit();
    // A finished update leaves no op_texts.json, so one has to be made before it can be enlarged.
    world.Write("AssetBundles/Android/online/texts/op_texts.json", "{}");
    // Grows the file to 2^40 bytes without writing them. Code that read it whole would not get to
    // the end of this test in any useful time.
    std::filesystem::resize_file(InStore(file), std::uintmax_t{1} << 40);
    content.Update();
    EXPECT_EQ(TextOf("a.txt"), "new a") << file;
  }
}

TEST_F(UpdateTest, TheRecordOfNewFilesFollowsThemWhileTheGameRuns) {
  const auto isRecorded = [] {
    const std::string record = InStore("update_info_file_utility.json");
    return Files::Exists(record) && Files::ReadText(record).find("later.txt") != std::string::npos;
  };
  content.Serve("texts/later.txt---.option", "later");
  content.Start();
  // A short interval between saves, so that the record is written while the game runs and not just
  // at its end.
  Update::UpdateInterval = 3;
  TextOf("later.txt");
  content.StepUntil(isRecorded);
  EXPECT_TRUE(Files::Exists(InStore("texts/later.txt")));
  // The file can't come back, so its entry must vanish from the record and not be written anew at
  // once.
  content.SetFault([](const std::string&, HttpResponse& response) { response = {404}; });
  Update::AssetReDownload("texts", "later.txt");
  content.StepUntil([&] { return !isRecorded(); });
}

TEST_F(UpdateTest, AFileThatIsFetchedAgainIsMissingMeanwhile) {
  ServeNewTexts();
  content.Start();
  Update::AssetReDownload("texts", "A.txt");
  // The copy from before must not count while the new one is under way.
  EXPECT_FALSE(Update::IsAssetDownloaded("texts", "a.txt", false));
  content.FinishDownloads();

  // The record stays due while it cannot be saved.
  Files::Delete(InStore("update_info_file_utility.json"));
  // Saving fails while the link is there. With the interval at 0, the next frame after its removal
  // has to try again, and the start without a server then finds both texts.
  FillDiskAt(InStore("update_info_file_utility.json"));
  Update::AssetReDownload("texts", "b.txt");
  content.FinishDownloads();
  EXPECT_FALSE(Update::SaveLocalAssetsInfo());
  Files::Delete(InStore("update_info_file_utility.json"));
  Update::UpdateInterval = 0;
  world.Step();
  EXPECT_EQ(TextsOffline(), "new a, new b");
}

TEST_F(UpdateTest, ScriptsCanMakeATransferAndSaveItThemselves) {
  content.Serve("texts/own.txt---.option", "own");
  content.Start();
  // The script creates the transfer and its helper itself, so the file passes through none of the
  // manager's queues. Once the status is 2, the script hands the transfer over to be saved, and
  // from then on the asset counts as downloaded.
  world.Run(
      "transfer = DownloadAssetInfo() transfer.m_asset_info = AssetUpdateManager.GetAssetInfo('texts', 'own.txt') "
      "DownloadHelper():BeginDownLoad(transfer)");
  content.StepUntil([&] { return world.Run("return transfer.m_down_load_status") == "2"; });
  world.Run("AssetUpdateClient.AddDownloadedList({transfer}) AssetUpdateClient.ProcessAssetsLoading2SaveFile()");
  content.StepUntil([] { return Update::IsAssetDownloaded("texts", "own.txt", false); });
  EXPECT_EQ(TextOf("own.txt"), "own");
}

}  // namespace
