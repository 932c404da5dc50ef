/*
 * Describes the configuration classes to the engine's class registry, with the members that
 * scripts may use. The Describe methods here cover the table base, the table manager and the text
 * helpers; other classes bring their own. DescribeFightConfig ties them together: it adds a fixed
 * set of classes first, then the class of each registered table.
 */
#include "framework/config/module.h"

#include "framework/config/Members.h"
#include "framework/config/Registry.h"
#include "framework/config/csv/BuildTables.h"
#include "framework/config/csv/ResourceTables.h"
#include "framework/config/csv/StringCfgUtility.h"

namespace MavoGame {

void CsvExWrapper::Describe(Engine::TypeInfo<CsvExWrapper>& type) {
  using T = CsvExWrapper;
  // Load is given as an extension whose lambda fixes its argument to Engine::Bytes. Save goes
  // through Pick, which selects the form that takes a string and a bool.
  DescribeMembers<&T::SaveKey, &T::_Save, &T::Clear, &T::ClearCsvEx, &T::GetFileNums, &T::LoadStringWithComma,
                  &T::SaveStringWithComma>(type)
      .Extension<[](T& table, const Engine::Bytes& bytes) { return table.Load(bytes); }>("Load")
      .Method<Engine::Pick<bool(const std::string&, bool)>(&T::Save)>("Save");
}

void CsvMgr::Describe(Engine::TypeInfo<CsvMgr>& type) {
  using T = CsvMgr;
  // GetType is entered twice under one name: a number gives a text, and a text gives an eAllCSV.
  DescribeMembers<&T::m_mapCSV, &T::InstanceClear, &T::Init, &T::AddCSVCreate, &T::RemoveCSV, &T::Clear,
                  &T::GetOrCreateGetCsv, &T::GetName>(type)
      .Property<&T::Instance>("Instance")
      .Method<Engine::Pick<std::string(int32_t) const>(&T::GetType)>("GetType")
      .Method<Engine::Pick<eAllCSV(std::string_view) const>(&T::GetType)>("GetType");
}

void StringCfgUtility::Describe(Engine::TypeInfo<StringCfgUtility>& type) {
  using T = StringCfgUtility;
  using Text = std::string_view;
  // Of the separators only the string forms are listed, not the char constants.
  DescribeMembers<&T::DataArraySeparatorStr, &T::DataInnerSplitStr, &T::SystemStructSplitStr, &T::ParseVector2,
                  &T::ParseVector3, &T::ParseQuaternion, &T::ParseColor, &T::ParseColor32, &T::ReverseParseVector3,
                  &T::ParseIntArray>(type);
  // The table may hold numbers or texts. An empty one gives `defualtNullReturn`.
  type.Method<[](Text split, const Engine::Array<Engine::Value>& array, Text defualtNullReturn) {
    // This check has to come first, since the JoinArray for texts gives the default only for a
    // missing array, and the one passed below is always present.
    if (array.empty()) return std::string(defualtNullReturn);
    Engine::Array<std::string> texts;
    // Numbers become texts here, so a mixed array of 1 and "a" joined with "|" gives "1|a".
    for (const Engine::Value& value : array) texts.push_back(value.Text());
    return JoinArray(split, texts, defualtNullReturn);
  }>("JoinArray");
}

}  // namespace MavoGame

void DescribeFightConfig(Engine::ClassRegistry& registry) {
  using namespace MavoGame;
  // The classes cannot be deduced from an argument, so the calls below name them through
  // operator(). The fold adds them from left to right.
  const auto add = [&]<class... Classes>() { (registry.Add<Classes>(), ...); };
  // AllResInfoCsv and PreLoadCsv are named here because they are not among the registered tables
  // that the loop at the end adds.
  add.operator()<CsvExWrapper, CsvMgr, eAllCSV, StringCfgUtility, ResInfo, AllResInfoCsv, PreLoadCsv>();
  add.operator()<CsvBuildShader, CsvBundleName2Index, CsvDPBundleTotal, CsvDPFileRecord, CsvPrefab2Bundle,
                 CsvRes2Prefab, CsvResRefCount, CsvObjectPool>();
  // Their records are registered with them, as the types of their stores.
  for (const RegisteredTable& table : RegisteredTables()) registry.Add(table.classInfo());
}
