/*
 * Loads timelines from XML, turns them into a sorted plan for players, and copies and destroys
 * them together with their parts. Reader builds the tracks, clips and markers and joins references
 * once all exist. MakePlan flattens them into moments whose indices point into the plan's own
 * lists of clips and markers. Parts lists what the timeline holds, for finding references as well
 * as for destruction.
 */
#include "engine/animation/Timeline.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/content/FieldCopy.h"
#include "engine/content/PartReader.h"

namespace Engine {

// The class of an element says what it is: a track, or a clip or marker in it.
class Timeline::Reader {
 public:
  Reader(PartReader& fields, Timeline& timeline) : m_fields(fields), m_timeline(timeline) {}

  void Read(pugi::xml_node root) {
    m_fields.ReadFields(root, m_timeline, {}, [this](pugi::xml_node element) {
      if (IsMarker(element)) return ReadMarker(element, m_timeline.m_markers);
      auto* track = m_fields.Make<TimelineTrack>(element);
      if (!track) return;
      m_timeline.m_tracks.emplace_back(track);
      m_fields.ReadFields(element, *track, {}, [=, this](pugi::xml_node part) {
        if (IsMarker(part)) return ReadMarker(part, track->m_markers);
        auto* clip = m_fields.Make<TimelineClip>(part);
        if (!clip) return;
        track->m_clips.emplace_back(clip);
        m_fields.ReadFields(part, *clip);
        // Only now are start and duration known. LeaveOut removes the track's last clip, so it has
        // to run before another is added.
        if (clip->End() < clip->Start()) LeaveOut(part, *track);
      });
    });
    // Joined after the whole file is read, so a reference may name a part further down. The first
    // part with the name and a fitting class wins, in the order of Parts: each track with its
    // clips and markers, then the timeline's own markers.
    m_fields.JoinReferences([this](const std::string& name, const ClassInfo& wanted) -> Object* {
      for (Object* part : m_timeline.Parts()) {
        if (part->DisplayName() == name && part->Class().Is(wanted)) return part;
      }
      return nullptr;
    });
  }

 private:
  static bool IsMarker(pugi::xml_node element) {
    // An element whose class is unknown is no marker, and is left to the reading of tracks or
    // clips.
    const ClassInfo* info = ClassRegistry::Instance().Find(element.name());
    return info && info->Is(ClassOf<TimelineMarker>());
  }
  void ReadMarker(pugi::xml_node element, std::vector<Ref<TimelineMarker>>& markers) {
    auto* marker = m_fields.Make<TimelineMarker>(element);
    if (!marker) return;
    markers.emplace_back(marker);
    m_fields.ReadFields(element, *marker);
  }

  // A clip that ends before it starts would be entered and never left.
  void LeaveOut(pugi::xml_node clip, TimelineTrack& track) {
    m_fields.Complain(clip, "the clip has a negative duration, and isn't played");
    DestroyNow(track.m_clips.back());
    track.m_clips.pop_back();
  }

  PartReader& m_fields;
  Timeline& m_timeline;
};

Asset* Timeline::Load(AssetFile file) {
  return PartReader::Load<Timeline>(
      file, [](PartReader& fields, pugi::xml_node root, Timeline& timeline) { Reader(fields, timeline).Read(root); });
}

double Timeline::Duration() const {
  // A duration of 0 or less counts as not given. The moments are sorted, so the last has the
  // latest time: a clip from 1 that lasts 2.5 and a marker at 3 give 3.5.
  if (m_duration > 0) return m_duration;
  const Plan plan = MakePlan();
  return plan.moments.empty() ? 0 : plan.moments.back().time;
}

TimelineTrack* Timeline::FindTrack(std::string_view name) const {
  const auto track = std::ranges::find_if(
      m_tracks, [name](const Ref<TimelineTrack>& track) { return track && track->Name() == name; });
  return track == m_tracks.end() ? nullptr : track->Get();
}

// To the microsecond, so that a clip from 0.1 that lasts 0.2 ends where one from 0.3 begins.
static double Rounded(double seconds) {
  // 0.1 + 0.2 is slightly above 0.3 in floating point; unrounded, the next clip would be entered
  // before this one is left.
  return std::round(seconds * 1e6) / 1e6;
}

Timeline::Plan Timeline::MakePlan() const {
  Plan plan;
  const auto addMarkers = [&plan](const std::vector<Ref<TimelineMarker>>& markers, TimelineTrack* track) {
    for (TimelineMarker* marker : markers) {
      if (!marker) continue;
      // The index is the list's size before the marker is added, so the moment has to be pushed
      // first.
      plan.moments.push_back({Rounded(marker->Time()), Moment::Kind::Marker, plan.markers.size()});
      plan.markers.push_back({marker, track});
    }
  };
  for (TimelineTrack* track : m_tracks) {
    if (!track) continue;
    for (TimelineClip* clip : track->Clips()) {
      if (!clip) continue;
      // Both moments of a clip carry the same index, so the clip is added only after the two.
      plan.moments.push_back({Rounded(clip->Start()), Moment::Kind::Enter, plan.clips.size()});
      plan.moments.push_back({Rounded(clip->End()), Moment::Kind::Leave, plan.clips.size()});
      plan.clips.push_back({clip, track});
    }
    addMarkers(track->Markers(), track);
  }
  addMarkers(m_markers, nullptr);
  // Moments equal in time and kind keep the order in which they were added: track by track, the
  // timeline's own markers last.
  std::ranges::stable_sort(plan.moments, {}, [](const Moment& moment) { return std::tuple(moment.time, moment.kind); });
  return plan;
}

std::vector<Object*> Timeline::Parts() const {
  std::vector<Object*> parts;
  // Skips references that no longer hold anything, so callers get no null.
  const auto add = [&parts](const auto& references) {
    for (const auto& part : references) {
      if (part) parts.push_back(part.Get());
    }
  };
  for (TimelineTrack* track : m_tracks) {
    if (!track) continue;
    parts.push_back(track);
    add(track->m_clips);
    add(track->m_markers);
  }
  add(m_markers);
  return parts;
}

void Timeline::TakeContent(const Asset& original) {
  CopiedObjects copied;
  // The timeline is registered as a pair as well, so that references to it can lead to the copy.
  copied.Add(original, *this);
  const auto copyAll = [&copied](const auto& from, auto& to) {
    for (const auto& part : from) {
      if (!part) continue;
      to.emplace_back(MakeAnother(*part));
      copied.Add(*part, *to.back());
    }
  };
  const auto& timeline = static_cast<const Timeline&>(original);
  // Copies come first and fields last: a field may refer to any other part, and can be led to its
  // copy only when all the pairs are known.
  copyAll(timeline.m_markers, m_markers);
  copyAll(timeline.m_tracks, m_tracks);
  for (TimelineTrack* track : timeline.m_tracks) {
    if (!track) continue;
    // The tracks' copies were registered just above, so each can be found from its original and
    // filled with clips and markers.
    auto* copy = static_cast<TimelineTrack*>(copied.Follow(track));
    copyAll(track->m_clips, copy->m_clips);
    copyAll(track->m_markers, copy->m_markers);
  }
  for (const CopiedObjects::Pair& pair : copied.Pairs()) CopyFields(*pair.original, *pair.copy, copied);
}

void Timeline::AtDestruction() {
  // Parts returns a list of its own, so the loop doesn't depend on the members while their objects
  // go.
  for (Object* part : Parts()) DestroyNow(part);
}

}  // namespace Engine
