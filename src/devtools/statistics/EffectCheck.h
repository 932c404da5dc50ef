#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/values/TypeInfoFwd.h"

// The data of a check of what effects cost to draw. The runtime only holds it: a script or an outside tool measures,
// and writes the report with ToJson.

// Which effects are to be checked, by group, and the template in which each group is shown.
class EditorCheckController final : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<EditorCheckController>& type);
  // The lines of a text file; none, with an error in the log, when it is missing.
  static std::vector<std::string> ReadToTxt(const std::string& path);

  std::vector<std::string> m_List;
  Engine::Ref<Engine::Node> kitUiTemplate, uiTemplate, fightTemplate, bigMapTemplate, smallMapTemplate;
  // Names of effects, or of folders of them.
  std::vector<std::string> kitUiEffect, uiEffect, bigslgeffect, fightEffect, littleslgEffect;

  void OnCreated() override;
};

// The measurements so far, one for each effect.
class EditorCheckData {
 public:
  // What one effect costs to draw.
  struct EffectAttriResult {
    std::string path, prefabName;
    float timer = 0;  // seconds
    int32_t averageOverdraw = 0, maxOverdraw = 0;
    int32_t averageDrawCallCount = 0, maxDrawCallCount = 0;
    int32_t averageParticleCount = 0, maxParticleCount = 0;
    static void Describe(Engine::TypeInfo<EffectAttriResult>& type);
  };

  static void Describe(Engine::TypeInfo<EditorCheckData>& type);
  static void ClearList() { data.clear(); }
  static void AddList(EffectAttriResult result) { data.push_back(std::move(result)); }
  static std::vector<EffectAttriResult>& GetList() { return data; }

  static inline int32_t curIndex = 0;
  static inline bool canContinue = true;
  static inline std::vector<EffectAttriResult> data;
};

// Has no members.
class EditorCheckUtils {
 public:
  static void Describe(Engine::TypeInfo<EditorCheckUtils>& type);
};

// -- The report. Its names are the keys of the JSON, misspellings included.

namespace DevTools {

// A figure, and whether it is over its limit.
template <class Record>
struct ReportFigure {
  std::string value, errorflag;
  static void Describe(Engine::TypeInfo<Record>& type);
};

}  // namespace DevTools

// How often a pixel is drawn on average, and whether that is too much.
struct averageoverdraw : DevTools::ReportFigure<averageoverdraw> {};
// How often a pixel is drawn at most, and whether that is too much.
struct maxoverdraw : DevTools::ReportFigure<maxoverdraw> {};
// The draw calls on average, and whether they are too many.
struct averagedrawcallcount : DevTools::ReportFigure<averagedrawcallcount> {};
// The most draw calls, and whether they are too many.
struct maxdrawcallcount : DevTools::ReportFigure<maxdrawcallcount> {};
// The particles on average, and whether they are too many.
struct averageparticlecount : DevTools::ReportFigure<averageparticlecount> {};
// The most particles, and whether they are too many.
struct maxparticlecount : DevTools::ReportFigure<maxparticlecount> {};

// One effect.
struct outputdataeffcet {
  std::string cname, prefabname, timer;
  ::averageoverdraw averageoverdraw;
  ::maxoverdraw maxoverdraw;
  ::averagedrawcallcount averagedrawcallcount;
  ::maxdrawcallcount maxdrawcallcount;
  ::averageparticlecount averageparticlecount;
  ::maxparticlecount maxparticlecount;
  std::string path;
  static void Describe(Engine::TypeInfo<outputdataeffcet>& type);
};

// The report's header.
struct profilerdataeffcet1 {
  std::string productname;
  int32_t resulttype = 0, svnrevision = 0;
  std::string time;
  static void Describe(Engine::TypeInfo<profilerdataeffcet1>& type);
};

// The report with its header and all effects.
struct profilerdataeffcet {
  profilerdataeffcet1 profilerdata;
  std::vector<::outputdataeffcet> outputdataeffcet;
  static void Describe(Engine::TypeInfo<profilerdataeffcet>& type);
};
