/*
 * Checks how monitor entries are gathered into files and how the files are handed to the game
 * server. Entries wait in memory until a save writes them to a .tmp file, which becomes a .txt
 * file when it is full or was left by an earlier run. The fixture is the server connection itself:
 * it keeps what Send gets, and the test calls the stored answers to say whether a file arrived.
 */
#include <filesystem>
#include <thread>

#include "TelemetryWorld.h"
#include "core/bus/MsgManager.h"
#include "engine/device/ClockControl.h"
#include "engine/device/Files.h"
#include "engine/device/WorkControl.h"
#include "engine/values/Value.h"
#include "telemetry/LogUtil.h"
#include "telemetry/MonitorLogManager.h"
#include "telemetry/ServerLog.h"

using Engine::Files;

namespace {

// The connection keeps what it is asked to send; the test answers.
struct MonitorLog : TelemetryWorld, ServerLog {
  // The number returned is the count of sends so far, so whenFailed(1) answers the first and
  // whenSent(3) the third. The callbacks of a later send replace those of an earlier one.
  int32_t Send(std::string_view content, int32_t time, const Answer& success, const Answer& failure) override {
    sent.emplace_back(content);
    seconds = time;
    whenSent = success;
    whenFailed = failure;
    return static_cast<int32_t>(sent.size());
  }

  bool IsConnected() override { return isConnected; }

  std::string Folder() const { return world.folder / "monitor_log"; }
  std::vector<std::string> FilesOf(std::string_view ending) const {
    return Files::FolderExists(Folder()) ? Files::ListFiles(Folder(), ending) : std::vector<std::string>();
  }
  std::string ContentOf(std::string_view ending, size_t index = 0) const {
    return Files::ReadText(Folder() + "/" + FilesOf(ending).at(index));
  }
  static void Note(int count) {
    const Engine::Value values[] = {"a", 1, true};
    for (int i = 0; i < count; ++i) MonitorLogManager::RecordLog(MonitorLogType::ConnectErr, values);
  }

  std::vector<std::string> sent;
  bool isConnected = true;
  int32_t seconds = -1;
  Answer whenSent, whenFailed;
  // Declared last, so it goes first, before the fields that Send writes to.
  ScopedPort<ServerLog> plug{this};
};

TEST_F(MonitorLog, TheFrameRateIsNotedOnceASecond) {
  Engine::ClockControl::SetRealTime(0);
  isLoggedIn = false;
  MonitorLogManager::Instance();
  world.Step(1, 0);
  world.Step(64, 1.0 / 64);
  world.Step(119, 2.0 / 119);
  world.Step(2, 1);  // the second one saves
  const std::string content = ContentOf(".tmp");
  EXPECT_TRUE(content.starts_with("[PERF_TRACK][103]1600000001|1|64|15;[103]1600000002|2|59.5|16;")) << content;
  EXPECT_TRUE(sent.empty());
}

TEST_F(MonitorLog, AHundredEntriesFillAFile) {
  MonitorLogManager* manager = MonitorLogManager::Instance();
  // An entry without values is ignored; otherwise it would stand before the others and fill the
  // file one entry early.
  manager->Log(MonitorLogType::FPS, {});
  // With the 40 below these make 100 and complete the .txt file, so the next entry starts a .tmp
  // file.
  std::thread([] { Note(60); }).join();
  Note(40);
  world.Step();
  Note(1);
  manager->SaveLog();
  EXPECT_TRUE(ContentOf(".txt").starts_with("[PERF_TRACK][101]a|1|True;[101]a|1|True;"));
  EXPECT_EQ(ContentOf(".tmp"), "[PERF_TRACK][101]a|1|True");
}

TEST_F(MonitorLog, AFileStaysUntilTheServerHasIt) {
  for (const char* name : {"log_1.txt", "log_2.tmp"}) world.Write(std::string("monitor_log/") + name, name);
  isLoggedIn = false;
  MonitorLogManager::Instance();  // finishes what an earlier run left
  world.Step(4, 1);
  EXPECT_TRUE(sent.empty());
  isLoggedIn = true;
  world.Step(9, 1);
  EXPECT_EQ(sent, std::vector<std::string>{"log_1.txt"});  // never two at once
  EXPECT_EQ(seconds, 0);

  whenFailed(1);
  world.Step(3, 1);
  EXPECT_EQ(sent.size(), 2u);
  // The date jumps back while the real clock goes on, so the timeout must be measured by the
  // latter.
  Engine::ClockControl::SetUtcMilliseconds(0);
  Engine::ClockControl::SetRealTime(60);  // no answer ever comes
  world.Step(6, 1);
  EXPECT_EQ(sent.size(), 3u);
  whenSent(3);
  world.Step(3, 1);
  EXPECT_EQ(sent, (std::vector<std::string>{"log_1.txt", "log_1.txt", "log_1.txt", "log_2.tmp"}));
  EXPECT_EQ(FilesOf("log_1.txt").size(), 0u);
}

TEST_F(MonitorLog, WhileTheServerIsAwayNothingIsSentAndFilesStayFew) {
  isConnected = false;
  MonitorLogManager::Instance();
  // Each round fills another file, 150 in all, and the oldest must go while nothing can be sent.
  for (int i = 0; i < 150; ++i) {
    Note(100);
    world.Step(1, 5);
  }
  EXPECT_TRUE(sent.empty());
  EXPECT_LE(FilesOf("").size(), 102u);
  isConnected = true;
  world.Step(1, 5);
  EXPECT_EQ(sent.size(), 1u);
}

TEST_F(MonitorLog, OfTooManyFilesTheNewestStay) {
  // 103 files are three too many, so 100 to 102 are deleted and 103 becomes the first.
  for (int i = 100; i < 203; ++i) world.Write("monitor_log/log_" + std::to_string(i) + ".txt", "x");
  MonitorLogManager::Instance();
  world.Step(3, 1);
  EXPECT_EQ(FilesOf(".txt").size(), 100u);
  EXPECT_EQ(FilesOf(".txt").front(), "log_103.txt");
}

TEST_F(MonitorLog, WhatNoGameWritesIsDeletedUnread) {
  for (const char* name : {"log_1.txt", "log_2.txt", "log_3.txt"})
    world.Write(std::string("monitor_log/") + name, name);
  // The file claims a tebibyte without taking that space, so reading it before checking its size
  // would exhaust the memory. The second file is empty, and neither is sent.
  std::filesystem::resize_file(Folder() + "/log_1.txt", std::uintmax_t{1} << 40);
  std::filesystem::resize_file(Folder() + "/log_2.txt", 0);
  MonitorLogManager::Instance();
  world.Step(9, 1);
  EXPECT_EQ(sent, std::vector<std::string>{"log_3.txt"});
  EXPECT_EQ(FilesOf("").front(), "log_3.txt");

  // Files with foreign names are cleared as well. The deletion may run on a worker, hence the wait
  // before looking.
  for (int i = 0; i < 1001; ++i) world.Write("monitor_log/" + std::to_string(i), "");
  whenSent(1);
  world.Step(3, 1);
  Engine::WorkControl::WaitForWorkers();
  EXPECT_TRUE(FilesOf("").empty());
  Note(1);
  world.Step(5, 1);
  EXPECT_EQ(FilesOf("").size(), 1u);
}

TEST_F(MonitorLog, EntriesWaitWhileTheyCannotBeWritten) {
  MonitorLogManager* manager = MonitorLogManager::Instance();
  // With a file in the folder's place the save fails, and the entry must still be there for the
  // second save.
  world.Write("monitor_log", "a file where the folder should be");
  Note(1);
  manager->SaveLog();
  Files::Delete(Folder());
  manager->SaveLog();
  EXPECT_EQ(ContentOf(".tmp"), "[PERF_TRACK][101]a|1|True");
}

TEST_F(MonitorLog, AFullDiskIsToldAtTimesAndWhoHearsOfItMayNoteSomething) {
  MonitorLogManager* manager = MonitorLogManager::Instance();
  Note(1);
  manager->SaveLog();
  const std::string file = Folder() + "/" + FilesOf(".tmp").at(0);
  Files::Delete(file);
  std::filesystem::create_symlink("/dev/full", file);
  int told = 0;
  MsgManager::AddListener("system:action_disk_full", MsgManager::Listener([&] {
                            ++told;
                            Note(1);
                          }));
  // Ten frames within a tenth of a second tell of the full disk once, and two frames of five
  // seconds tell of it twice more. The three calls note three entries besides these 100, which
  // makes 103; the very first entry went with the deleted file.
  Note(100);
  world.Step(10, 0.01);
  EXPECT_EQ(told, 1);
  world.Step(2, 5);
  EXPECT_EQ(told, 3);

  Files::Delete(file);
  manager->SaveLog();
  const std::string content = ContentOf(".txt");
  size_t entries = 0;
  for (size_t at = content.find("[101]"); at != content.npos; at = content.find("[101]", at + 1)) ++entries;
  EXPECT_EQ(entries, 103u);
}

TEST_F(MonitorLog, OperationTextsAreCutAndNeedNoAnswer) {
  // The cut is at 102400 characters, not bytes: é takes two bytes in UTF-8 and must stay whole.
  LogUtil::OperateLog(std::string(102399, 'x') + "é" + std::string(50000, 'y'));
  ASSERT_EQ(sent.size(), 1u);
  EXPECT_EQ(sent[0], std::string(102399, 'x') + "é");
  EXPECT_EQ(seconds, 60);
  EXPECT_TRUE(whenSent.IsEmpty() && whenFailed.IsEmpty());
}

}  // namespace
