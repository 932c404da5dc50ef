#pragma once

#include <string>
#include <vector>

#include "ui/legacy/xml/XmlBase.h"

namespace Xml2UPrefab {

// A row of buttons from a style whose children are "1_group_btn", "2_group_btn" and so on. They are renamed after
// "names" and bound to an MVUIButtonGroup, unless the style has one.
class XmlBtns : public XmlBase {
 public:
  void OnParse(Element element) override;
  void OnGenerate(Node& parent) override;
  void OnDecorate() override;

 protected:
  virtual void BindButtons(const std::vector<Node*>& buttons);

  std::string sound;

 private:
  std::vector<Node*> NameButtons(Node& group) const;

  std::string tabName;
};

// The same with an MVUIButtonGroup2. Without a style its children are the templates of its buttons.
class XmlBtns2 final : public XmlBtns {
 public:
  // Builds the buttons of the static groups, inner groups first. That destroys their templates, so it comes last.
  static void PostprocessAll(const Node& viewRoot);

  void OnParse(Element element) override;
  void OnGenerate(Node& parent) override;
  void OnDecorate() override;

 private:
  void BindButtons(const std::vector<Node*>& buttons) override;

  std::string items, expand;
  bool dynamic = false;
};

}  // namespace Xml2UPrefab
