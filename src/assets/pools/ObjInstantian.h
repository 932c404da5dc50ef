#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/Node.h"

// Keeps the copies of one item under one parent: hands out a free copy or makes a new one, lays copies out in rows and
// takes them back. Taking back never destroys; a copy that somebody else destroyed is replaced. The grouped mode does
// the same for several kinds of items, one below the other.
class ObjInstantian {
 public:
  using Node = Engine::Node;

  // A kind of item of the grouped mode.
  struct Item {
    std::string m_name;
    int32_t m_height = 0, m_width = 0, m_line_num = 0;
  };

  // Copies of a template or node. A child of the parent is replaced by a copy outside of it. "weight" is the width.
  void Init(Node* parent, Engine::Object& instantiate, float height, float weight, float line_num);
  // The parent's children are the first copies; their size is measured unless the caller forces his own. Throws for a
  // parent without children.
  void Init(Node& parent, float height, float weight, float line_num, bool force_bouns);
  // The grouped mode: the parent's children are the first copies of the kinds that they are named after.
  void Init(Node& parent, std::vector<Item> item_list);

  Node* AddItem();
  // Hands out exactly so many copies, in order, and takes the rest back. With re_pos they are laid out in rows.
  void Instantiate(int32_t need_num, std::vector<Node*>& need_list, bool re_pos);
  std::vector<Node*> Instantiate(int32_t need_num, bool re_pos);
  void GopInstantiate(int32_t need_num, std::vector<Node*>& need_list, int32_t obj_index, bool is_first_line,
                      float top_empty_gap);

  void ReturnItem(Node* return_trans, bool set_status);
  void ReturnAllItem();
  void DeleteItem(Node* delete_trans);
  void DestoryAllItem();  // all but the first, which is taken back
  void Clear();
  int32_t GetItemCount() const { return static_cast<int32_t>(m_copies.size()); }

 private:
  struct Copy {
    Engine::Ref<Node> node;
    bool isInUse = false;
  };
  struct Group {
    Item item;
    std::vector<Engine::Ref<Node>> copies;
    size_t used = 0;  // handed out since the last first line
  };

  Node& NewCopy();
  void HandOut(Node& copy, const std::string& name);
  float NextGroupOffset(const Item& item, bool isFirstLine, float gap);

  Engine::Ref<Node> cur_parent;
  Engine::Ref<Engine::Object> instantiate_obj;
  float create_item_height = 0, create_item_weight = 0, create_item_line_num = 0;
  std::string create_item_name;
  std::vector<Copy> m_copies;  // in the order of making

  std::vector<Group> m_groups;
  float m_insert_position_y = 0, m_last_trans_height = 0;
};
