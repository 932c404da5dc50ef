/*
 * Turns the rows of the timeline, event and subtitle sheets into records found by timeline id, and
 * describes those records and tables. A timeline starts at a row with an id of its own, and the
 * rows with -1 below it become its bindings; events and subtitles are grouped by runs of equal ids
 * instead. Both ways hand a finished group to FileTimelineGroup, which keeps the first of a
 * repeated id. The Describe functions also set the columns that a record is read from, so they and
 * the loaders must agree on the layout of the sheets.
 */
#include "framework/config/stage/TimelineTables.h"

#include "engine/device/ContentMistakes.h"
#include "engine/values/Format.h"
#include "framework/config/csv/Shapes.h"

namespace MavoGame {
namespace {

// Stands in the id column of a row that names no timeline; in the timeline sheet such a row
// belongs to the timeline above it.
constexpr int32_t kNoTimeline = -1;

// The first group of an id stays: a later one is reported and dropped with all its members.
template <class Group>
void FileTimelineGroup(RecordsByKey<Group>& store, std::shared_ptr<Group> group, std::string_view repeatedText) {
  const int32_t id = group->Index;
  if (store.Contains(id)) return Engine::ReportMistake(std::string(repeatedText) + std::to_string(id));
  store.Add(id, std::move(group));
}

// Each run of rows with one timeline id is a group, whose first row is a member too.
template <class Member, class Group>
void LoadTimelineRuns(CsvExWrapper& table, RecordsByKey<Group>& store, std::string_view repeatedText) {
  const auto readMember = [](const CsvRow& row, Group& group) { group.EventList.push_back(ReadRecord<Member>(row)); };
  // Ids 5, 5, 7, 5 give groups of two, one and one members, and the last is dropped as a repeat of
  // 5. A row with -1 is a group by itself, even after another -1.
  const GroupedRows<Group> runs{
      .isHead = [](const CsvRow& row,
                   const Group* open) { return !open || open->Index == kNoTimeline || open->Index != row.Int(0); },
      .readHead =
          [&](const CsvRow& row) {
            std::shared_ptr<Group> group = ReadRecord<Group>(row);
            readMember(row, *group);
            return group;
          },
      .readMember = readMember,
      .file = [&](std::shared_ptr<Group> group) { FileTimelineGroup(store, std::move(group), repeatedText); }};
  runs.Load(table);
}

template <class Member>
std::shared_ptr<Member> TimelineMemberAt(const RecordList<Member>& members, int32_t position) {
  // With three members, 0 to 2 find one, while -1 and 3 give null.
  return position >= 0 && position < std::ssize(members) ? members[position] : nullptr;
}

void ReadFrameRegion(std::string_view text, TLSubtitleData& subtitle) {
  const auto frames = CellAs<std::vector<int32_t>>(text, {.separator = ':', .keepsEmptyParts = true});
  const bool isPair = frames.size() == 2;
  // "10:25" gives the frames 10 to 25. A cell with one number or three leaves the region at 0 to 0
  // and gets the second text below.
  if (isPair) subtitle.FrameRegion = {frames[0], frames[1]};
  // A pair in falling order, such as "25:10", is already stored as it stands and is then reported
  // with the first text.
  if (isPair && frames[0] <= frames[1]) return;
  Engine::ReportMistake(
      Engine::Format(isPair ? "timeline字幕表中行数据有问题 endRegion比StartRegion小 timelineId:{0} index:{1}"
                            : "timeline字幕表中行数据有问题 timelineId:{0} index:{1}",
                     subtitle.TimelineID, subtitle.Index));
}

}  // namespace

// ---- Timelines ----

void TLBindData::Describe(Engine::TypeInfo<TLBindData>& type) {
  using R = TLBindData;
  constexpr CellRule endPos{
      .keepsEmptyParts = true, .isOptional = true, .isDoubled = true, .complaint = "TimelineMonster  BornPos配置错误"};
  // A binding takes columns 8 to 11, the gap that TimelineCsvData leaves between 7 and 12, so both
  // kinds of row fit one sheet.
  Columns(type).Read<&R::BindResId, &R::BindingTrack, &R::ParentPath>(8).Read<&R::EndPos>(11, endPos);
}

void TimelineCsvData::Describe(Engine::TypeInfo<TimelineCsvData>& type) {
  using R = TimelineCsvData;
  Columns(type)
      .Read<&R::Index, &R::TimelineResId, &R::StartTime, &R::Duration, &R::Layer>(0)
      .Read<&R::EnterBlackMask, &R::EnterHideHead, &R::BGMParam>(5)
      .Also<&R::BindList>()
      .Read<&R::EndChatIndex, &R::FreshMonster, &R::CamCullMask>(12);
}

void CsvTimelineCfg::SaveCsvData(std::shared_ptr<TimelineCsvData> data) {
  FileTimelineGroup(m_dicData, std::move(data), "TimelineCSV重复ID：");
}

void CsvTimelineCfg::_Load() {
  // Ids 7, -1, -1, 8 give timeline 7 with two bindings and timeline 8 with none, as a head row is
  // read for the timeline alone.
  const GroupedRows<TimelineCsvData> timelines{
      .isHead = [](const CsvRow& row, const TimelineCsvData*) { return row.Int(0) != kNoTimeline; },
      .readHead = ReadRecord<TimelineCsvData>,
      .readMember = [](const CsvRow& row,
                       TimelineCsvData& timeline) { timeline.BindList.push_back(*ReadRecord<TLBindData>(row)); },
      .file = [&](std::shared_ptr<TimelineCsvData> timeline) { SaveCsvData(std::move(timeline)); },
      .orphan =
          [](const CsvRow& row) {
            // A -1 row above the first timeline has nothing to join, so it is reported with its
            // row number.
            Engine::ReportMistake(Engine::Format(
                "策划注意**************************加载TimelineCSV错误  当前行:{0}不属于任何一个timeline的index",
                row.Number()));
            return true;
          }};
  timelines.Load(*this);
}

void CsvTimelineCfg::Describe(Engine::TypeInfo<CsvTimelineCfg>& type) {
  using T = CsvTimelineCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- Events ----

void TLEventData::Describe(Engine::TypeInfo<TLEventData>& type) {
  using R = TLEventData;
  Columns(type).Read<&R::timelineId, &R::eventId, &R::Duration, &R::EventParams, &R::WorldPosIndex>(0);
}

void TimelineEventData::Describe(Engine::TypeInfo<TimelineEventData>& type) {
  using R = TimelineEventData;
  // Only the id comes from a column; LoadTimelineRuns fills the list row by row.
  Columns(type).Read<&R::Index>(0).Also<&R::EventList, &R::GetTLEventData, &R::AddTLEventData>();
}

std::shared_ptr<TLEventData> TimelineEventData::GetTLEventData(int32_t id) const {
  // The id is a place in the list, not an eventId.
  return TimelineMemberAt(EventList, id);
}

void CsvTimelineEventCfg::_Load() {
  LoadTimelineRuns<TLEventData>(*this, m_dicData, "TimelineEvent表有重复的配置字段:");
}

void CsvTimelineEventCfg::Describe(Engine::TypeInfo<CsvTimelineEventCfg>& type) {
  using T = CsvTimelineEventCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

// ---- Subtitles ----

void SubtitleTimeRegion::Describe(Engine::TypeInfo<SubtitleTimeRegion>& type) {
  using R = SubtitleTimeRegion;
  // Has no columns of its own, since both frames come out of one cell that ReadFrameRegion splits.
  Columns(type).Also<&R::StartFrame, &R::EndFrame>();
}

void TLSubtitleData::Describe(Engine::TypeInfo<TLSubtitleData>& type) {
  using R = TLSubtitleData;
  // The two ids come before the frames because ReadFrameRegion names them in its reports.
  Columns(type)
      .Read<&R::TimelineID, &R::Index>(0)
      .ReadBy<ReadFrameRegion>(2)
      .Also<&R::FrameRegion>()
      .Read<&R::Subtitle, &R::Voice, &R::TextID>(3);
}

void TimelineSubtitleList::Describe(Engine::TypeInfo<TimelineSubtitleList>& type) {
  using R = TimelineSubtitleList;
  Columns(type).Read<&R::Index>(0).Also<&R::EventList, &R::GetTLSubtitleData, &R::AddTLSubtitleData>();
}

std::shared_ptr<TLSubtitleData> TimelineSubtitleList::GetTLSubtitleData(int32_t id) const {
  // Counts from the first row of the group, whatever Index that row holds.
  return TimelineMemberAt(EventList, id);
}

void CsvTimelineSubtitleCfg::_Load() {
  LoadTimelineRuns<TLSubtitleData>(*this, m_dicData, "Timeline字幕表有重复的配置字段:");
}

void CsvTimelineSubtitleCfg::Describe(Engine::TypeInfo<CsvTimelineSubtitleCfg>& type) {
  using T = CsvTimelineSubtitleCfg;
  DescribeTable<&T::m_dicData, &T::GetData>(type);
}

}  // namespace MavoGame
