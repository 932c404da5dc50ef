#pragma once

#include "framework/config/csv/CsvExWrapper.h"

// The cutscenes with their bound objects, events and subtitles. Each table folds consecutive rows into one record.
namespace MavoGame {

// Something that is put into a cutscene, and on which of its tracks.
struct TLBindData {
  int32_t BindResId = 0;
  std::string BindingTrack, ParentPath;
  Engine::Vector2 EndPos;

  static void Describe(Engine::TypeInfo<TLBindData>& type);
};

// A cutscene: a row of CsvTimelineCfg.
struct TimelineCsvData {
  int32_t Index = 0, TimelineResId = 0, StartTime = 0, Duration = 0, Layer = 0;
  bool EnterBlackMask = false, EnterHideHead = false;
  std::string BGMParam;
  std::vector<TLBindData> BindList;  // from the rows after it whose id is -1
  int32_t EndChatIndex = 0, FreshMonster = 0, CamCullMask = 0;

  static void Describe(Engine::TypeInfo<TimelineCsvData>& type);
};

// The cutscenes.
class CsvTimelineCfg : public CsvTable<CsvTimelineCfg> {
 public:
  std::shared_ptr<TimelineCsvData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvTimelineCfg>& type);

  RecordsByKey<TimelineCsvData> m_dicData;

 private:
  void _Load() override;
  void SaveCsvData(std::shared_ptr<TimelineCsvData> data);
};

// Something that happens during a cutscene.
struct TLEventData {
  int32_t timelineId = 0, eventId = 0, Duration = 0;
  std::string EventParams;
  int32_t WorldPosIndex = 0;  // the number of the marker "EventPosRoot/pos<n>", or -1

  static void Describe(Engine::TypeInfo<TLEventData>& type);
};

// What happens during a cutscene.
struct TimelineEventData {
  int32_t Index = 0;
  RecordList<TLEventData> EventList;

  std::shared_ptr<TLEventData> GetTLEventData(int32_t id) const;  // by position from 0, null outside the list
  void AddTLEventData(std::shared_ptr<TLEventData> data) { EventList.push_back(std::move(data)); }

  static void Describe(Engine::TypeInfo<TimelineEventData>& type);
};

// What happens during cutscenes.
class CsvTimelineEventCfg : public CsvTable<CsvTimelineEventCfg> {
 public:
  std::shared_ptr<TimelineEventData> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvTimelineEventCfg>& type);

  RecordsByKey<TimelineEventData> m_dicData;

 private:
  void _Load() override;
};

// From which frame to which one a subtitle is shown.
struct SubtitleTimeRegion {
  int32_t StartFrame = 0, EndFrame = 0;

  static void Describe(Engine::TypeInfo<SubtitleTimeRegion>& type);
};

// A subtitle, and the voice that speaks it.
struct TLSubtitleData {
  int32_t TimelineID = 0, Index = 0;
  SubtitleTimeRegion FrameRegion;
  std::string Subtitle;
  int32_t Voice = 0, TextID = 0;

  static void Describe(Engine::TypeInfo<TLSubtitleData>& type);
};

// The subtitles of a cutscene.
struct TimelineSubtitleList {
  int32_t Index = 0;
  RecordList<TLSubtitleData> EventList;

  std::shared_ptr<TLSubtitleData> GetTLSubtitleData(int32_t id) const;  // by position from 0, null outside the list
  void AddTLSubtitleData(std::shared_ptr<TLSubtitleData> data) { EventList.push_back(std::move(data)); }

  static void Describe(Engine::TypeInfo<TimelineSubtitleList>& type);
};

// The subtitles of cutscenes.
class CsvTimelineSubtitleCfg : public CsvTable<CsvTimelineSubtitleCfg> {
 public:
  std::shared_ptr<TimelineSubtitleList> GetData(int32_t csvId) const { return FindRecord(&m_dicData, csvId); }
  static void Describe(Engine::TypeInfo<CsvTimelineSubtitleCfg>& type);

  RecordsByKey<TimelineSubtitleList> m_dicData;

 private:
  void _Load() override;
};

}  // namespace MavoGame
