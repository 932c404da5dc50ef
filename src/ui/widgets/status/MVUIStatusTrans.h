#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "engine/values/Vectors.h"
#include "ui/widgets/status/MVUIStatus.h"

namespace pugi {
class xml_node;
}

// What a node looks like in one status.
struct MVUIStatusData {
  bool show = true;  // false moves the node off the screen and leaves it active
  // The node's own flag in this status.
  bool active = true;
  // The node's width and height in this status.
  Engine::Vector2 size;

  bool IsSeen() const { return show && active; }
  static void Describe(Engine::TypeInfo<MVUIStatusData>& type);
};

// The statuses of one node, read from its description when the window is generated and stored in the template:
//
//   <img st_name="_" sz="100,40" sp="tab_on">  <st n="!,locked" sp="tab_off"/>  </img>
//
// Each status is a record of all properties. A property has a mask, which is set when some <st> element names it; a
// switch writes only those, and leaves the rest of the node to whoever else changes it. A node without <st> elements is
// shown under its own names and moved away under all others.
class MVUIStatusTrans : public MVUIStatus {
 public:
  static void Describe(Engine::TypeInfo<MVUIStatusTrans>& type);

  // Whether a switch of the status writes that property of the node; without its mask it stays as it is.
  // A status that hides the node doesn't write its size.
  bool maskShow = false, maskActive = false, maskSize = false;

  // An empty default element stands for all defaults. Throws FormatError for a nameless <st> among several, and for a
  // status without a fixed size.
  void ParseStatus(pugi::xml_node defaultStatusXml, std::span<const pugi::xml_node> statusXml);

  // An empty name is "_". An unknown one gives the fallback status or, without one, changes nothing.
  void SetStatus(std::string_view status) override;
  // The name of the present status.
  const std::string& CurStatus() const { return m_curStatus; }
  // What the status of that name looks like, or nil. A change shows at the next SetStatus.
  MVUIStatusData* GetStatusData(std::string_view status);
  // The names of all statuses.
  std::vector<std::string> GetStatusNameList() const;

 protected:
  // Each kind of node keeps a list of its own kind of record, which is how templates can store them.
  virtual MVUIStatusData* Record(int32_t index) { return RecordIn(m_statusList, index); }
  // Appends a copy of that record, or a fresh one for -1, and returns its index.
  virtual int32_t GetNewStatus(int32_t original) { return AppendTo(m_statusList, original); }
  // An <st> element is read into a copy of the default record. For the default element `defaultStatus` is null.
  virtual void ParseRecord(MVUIStatusData& status, pugi::xml_node node, const MVUIStatusData* defaultStatus);
  virtual void Apply(const MVUIStatusData& status);

  template <class Data>
  static Data* RecordIn(std::vector<Data>& records, int32_t index) {
    return index >= 0 && index < std::ssize(records) ? &records[index] : nullptr;
  }
  template <class Data>
  static int32_t AppendTo(std::vector<Data>& records, int32_t original) {
    records.push_back(original < 0 ? Data() : Data(records[original]));
    return static_cast<int32_t>(records.size()) - 1;
  }

  int32_t RecordIndexOf(std::string_view status) const;  // -1 for an unknown name

  // The names, and the record of each. Names that were given together share one, and stand next to each other.
  std::vector<std::string> m_keyList;
  std::vector<int32_t> m_indexList;

 private:
  void AddNames(std::string_view names, int32_t record, bool isDefault);

  std::vector<MVUIStatusData> m_statusList;
  int32_t m_defaultCase = -1;  // the record of the fallback status
  std::optional<Engine::Vector3> m_originLocalPos;
  // For saved and copied nodes, which are found off the screen.
  bool m_isMovedAway = false;
  Engine::Vector3 m_home;
  std::string m_curStatus = STATUS_DEFAULT;
};

// What an image looks like in one status.
struct MVUIStatusDataImg : MVUIStatusData {
  // The name of the sprite in the UI's atlases.
  std::string sprite;
  static void Describe(Engine::TypeInfo<MVUIStatusDataImg>& type);
};

// The statuses of an image, which may differ in their sprite too.
class MVUIStatusImg final : public MVUIStatusTrans {
 public:
  static void Describe(Engine::TypeInfo<MVUIStatusImg>& type);

  // Whether a switch of the status changes the sprite.
  bool maskSprite = false;

 private:
  MVUIStatusDataImg* Record(int32_t index) override { return RecordIn(m_imageStatuses, index); }
  int32_t GetNewStatus(int32_t original) override { return AppendTo(m_imageStatuses, original); }
  void ParseRecord(MVUIStatusData& status, pugi::xml_node node, const MVUIStatusData* defaultStatus) override;
  void Apply(const MVUIStatusData& status) override;

  std::vector<MVUIStatusDataImg> m_imageStatuses;
};
