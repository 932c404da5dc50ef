#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// Names the text ids of a view's labels. Scripts ask for the ids, look them up and hand the texts back.
class MVViewDoc final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<MVViewDoc>& type);

  std::string m_doc;  // a line for each label: its path, a space and its id

  void Init();  // malformed lines are skipped
  std::vector<int32_t> GetIdList() const;
  // In the order of the ids. A text with placeholders (STRING0, ...) goes to an MVDynDoc, which later calls fill.
  void SetTexts(const std::vector<std::string>& texts);

 private:
  struct Item {
    int32_t m_id = 0;
    std::string m_path;
  };

  std::vector<Item> m_item_list;
};
