#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>

namespace Engine {

class Asset;
class ClassInfo;
class Node;
class Template;

// Node trees as text: an element for each node and component, stored fields as attributes, lists and records as
// elements below. What is left out has its default.
//
//   <Node name="Shop_uiwindow" layer="5">
//     <ViewBaseLua/>
//     <Node name="close_btn" size="80 80">
//       <Image sprite="Atlas/Common#btn_red"/>
//       <MVUIEvent clickSound="ui_close" target="."/>
//     </Node>
//     <Node name="first" template="UI/Shop/Item"/>
//   </Node>
//
// References name nodes and components by their path in the tree (NodePath.h) and assets by resource path. A node with
// `template` begins as a copy of that one; what the element says comes on top.

// Finds an asset of a class, or null.
using AssetFinder = std::function<Asset*(std::string_view path, const ClassInfo& wanted)>;

// Throws FormatError when the text is not XML or has no node. Whatever else is wrong is logged with file and line, and
// the rest is still read.
Template* ReadTemplate(std::string_view text, const std::string& file, const AssetFinder& find);

std::string WriteTemplate(const Template& content);
// Writes nested template copies as plain nodes, since a bare tree doesn't know where they came from.
std::string WriteTemplate(const Node& root);

// What a node says in its attributes beside its name.
struct NodeAttribute {
  std::string_view name;
  std::string_view fallback;
  std::string (*write)(const Node& node);
  void (*read)(Node& node, std::string_view text);
};
std::span<const NodeAttribute> NodeAttributes();
std::span<const NodeAttribute> RectangleAttributes();  // they give the node a rectangle

}  // namespace Engine
