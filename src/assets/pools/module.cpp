/*
 * Describes ABCreate and ObjectPoolPro to the class registry, so that their constructors, fields
 * and methods can be found under string names. ObjectPoolPro::Describe lists the plain members and
 * then hands the same TypeInfo to DescribeLoads and to the two free helpers, which add to it. The
 * pool's loads live in three LoadStage members and its callbacks in two waiter members; the
 * properties for them have no member of their own and are put together from those on each read.
 * The small templates at the top are the getters behind these properties.
 */
#include "assets/module.h"

#include "assets/pools/ObjectPoolPro.h"
#include "base/containers/Stream.h"
#include "engine/values/TypeInfo.h"

using Assets::LoadStage;
using Engine::TypeInfo;

namespace {

// The lists that scripts read are copies, made from the entries of a stage.
std::vector<std::string> PathsOf(const std::vector<LoadStage::Entry>& entries) {
  // Keeps the order of the entries and filters nothing, so a path that stands in the stage twice
  // is listed twice.
  std::vector<std::string> paths;
  for (const LoadStage::Entry& entry : entries) paths.push_back(entry.path);
  return paths;
}

// `project` may be a lambda or a pointer to a member such as &LoadStage::Entry::request, which is
// why it is called through std::invoke. A member pointer yields a reference; decay_t strips it, so
// the dictionary holds values and not references into the stage.
template <class Project>
auto ByPath(const std::vector<LoadStage::Entry>& entries, Project project) {
  Engine::Dictionary<std::string, std::decay_t<std::invoke_result_t<Project, const LoadStage::Entry&>>> values;
  for (const LoadStage::Entry& entry : entries) values.Set(entry.path, std::invoke(project, entry));
  return values;
}

// The stage comes as a template argument because the getters are template arguments themselves: a
// lambda can only be one when it captures nothing, so it could not take the stage from a function
// parameter.
template <auto Stage>
void DescribeInFlight(TypeInfo<ObjectPoolPro>& type, std::string_view keys, std::string_view requests) {
  type.ExtensionProperty<[](ObjectPoolPro& pool) { return PathsOf((pool.*Stage).InFlight()); }>(keys);
  type.ExtensionProperty<[](ObjectPoolPro& pool) {
    return ByPath((pool.*Stage).InFlight(), &LoadStage::Entry::request);
  }>(requests);
}

template <auto Stage>
std::vector<std::string> WaitingPaths(ObjectPoolPro& pool) {
  return PathsOf((pool.*Stage).Waiting());
}

// The return type `auto` drops the reference, so the caller gets a new object from the member's
// copy constructor. With decltype(auto) and a parenthesised expression it would get the pool's own
// member.
template <auto Member>
auto CopyOfMember(ObjectPoolPro& pool) {
  return pool.*Member;
}

// The values of these dictionaries are list objects of the pool, so a plain copy of the member
// would not do: each is replaced by what its All() gives. No path is filtered out, whatever its
// list holds.
template <auto Lists>
Engine::Dictionary<std::string, ObjectPoolPro::Instances> CopyOfLists(ObjectPoolPro& pool) {
  Engine::Dictionary<std::string, ObjectPoolPro::Instances> copy;
  for (auto& [path, instances] : pool.*Lists) copy.Add(path, instances.All());
  return copy;
}

// The strings are the names to look up at run time and are independent of the C++ names: renaming
// a method here leaves its string as it was, and changing a string breaks whoever looks it up.
void DescribePoolOperations(TypeInfo<ObjectPoolPro>& type) {
  type.Method<&ObjectPoolPro::GetObject>("GetObject");
  type.Method<&ObjectPoolPro::ContainsObj>("ContainsObj");
  type.Method<&ObjectPoolPro::GetUsedSize>("GetUsedSize");
  type.Method<&ObjectPoolPro::GetObjectHash>("GetObjectHash");
  type.Method<&ObjectPoolPro::AddObject>("AddObject");
  type.Method<&ObjectPoolPro::GetAbNameByObjName>("GetAbNameByObjName");
  type.Method<&ObjectPoolPro::UpdateAbObjHash>("UpdateAbObjHash");
  type.Method<&ObjectPoolPro::AddTrans>("AddTrans");
  type.Method<&ObjectPoolPro::RemoveTrans>("RemoveTrans");
  type.Method<&ObjectPoolPro::AddWhiteList>("AddWhiteList");
  type.Method<&ObjectPoolPro::RemoveWhiteList>("RemoveWhiteList");
  type.Method<&ObjectPoolPro::SetCanRemove>("SetCanRemove");
  type.Method<&ObjectPoolPro::SetPoolMaxSize>("SetPoolMaxSize");
  type.Method<&ObjectPoolPro::DefaultCheckRemove>("DefaultCheckRemove");
  type.Method<&ObjectPoolPro::DefaultRemoveTrans>("DefaultRemoveTrans");
  type.Method<&ObjectPoolPro::CanRemove>("CanRemove");
  type.Method<&ObjectPoolPro::ObjInRequest>("ObjInRequest");
  // A pointer to a member function carries no default arguments, so the value for an omitted one
  // has to be given here.
  type.Method<&ObjectPoolPro::DeleteObj>("DeleteObj").Defaults(false);
  type.Method<&ObjectPoolPro::RemoveObj>("RemoveObj");
  type.Method<&ObjectPoolPro::UpdatePoolObjSize>("UpdatePoolObjSize");
  type.Method<&ObjectPoolPro::ClearAllUnusedObj>("ClearAllUnusedObj");
  type.Method<&ObjectPoolPro::ClearObj>("ClearObj");
  type.Method<&ObjectPoolPro::UnInit>("UnInit");
}

void DescribePoolLoading(TypeInfo<ObjectPoolPro>& type) {
  type.Method<&ObjectPoolPro::HasAssetBundle>("HasAssetBundle");
  type.Method<&ObjectPoolPro::GetAssetBundle>("GetAssetBundle");
  type.Method<&ObjectPoolPro::AddAssetBundle>("AddAssetBundle");
  // Two values, in the order of the parameters they stand for. A change to the parameters of this
  // method or of the next two has to be followed here.
  type.Method<&ObjectPoolPro::UpdateAssetBundle>("UpdateAssetBundle").Defaults(false, nullptr);
  type.Method<&ObjectPoolPro::UpdateObjPoolFromAssetbundle>("UpdateObjPoolFromAssetbundle").Defaults(false, nullptr);
  type.Method<&ObjectPoolPro::UpdateObjPoolFromResource>("UpdateObjPoolFromResource").Defaults(false, nullptr);
  type.Method<&ObjectPoolPro::UpdateObjPoolFromEditor>("UpdateObjPoolFromEditor");
  type.Method<&ObjectPoolPro::AddCreateAssetBundleReq>("AddCreateAssetBundleReq");
  type.Method<&ObjectPoolPro::AddAssetBundleReq>("AddAssetBundleReq");
  type.Method<&ObjectPoolPro::AddResourceReq>("AddResourceReq");
  type.Method<&ObjectPoolPro::AddObjCallBack>("AddObjCallBack");
  type.Method<&ObjectPoolPro::AddAbCallBack>("AddAbCallBack");
  type.Method<&ObjectPoolPro::GetObjCallBack>("GetObjCallBack");
  type.Method<&ObjectPoolPro::GetAbCallBack>("GetAbCallBack");
  type.Method<&ObjectPoolPro::ClearObjCallBack>("ClearObjCallBack");
  type.Method<&ObjectPoolPro::ClearAbCallBack>("ClearAbCallBack");
  type.Method<&ObjectPoolPro::AddRetryCount>("AddRetryCount");
  type.Method<&ObjectPoolPro::PrintPoolData>("PrintPoolData");
}

}  // namespace

void ABCreate::Describe(TypeInfo<ABCreate>& type) {
  // Both arguments are strings, so the compiler would not notice a swap. DescribeLoads passes the
  // package first and then the path.
  type.Constructor<>().Constructor<std::string, std::string>();
  type.Field<&ABCreate::pkg_name>("pkg_name");
  type.Field<&ABCreate::path>("path");
}

// Access to a member is checked where its pointer is formed. That is why the member pointers are
// named in this function and in DescribeLoads, which belong to the class, while the free templates
// above only receive them.
void ObjectPoolPro::Describe(TypeInfo<ObjectPoolPro>& type) {
  type.Constructor<std::string, std::string, int32_t, bool, int32_t>();
  type.Field<&ObjectPoolPro::UpdateSizeCount>("UpdateSizeCount");
  type.Field<&ObjectPoolPro::CheckCanRemoveCount>("CheckCanRemoveCount");
  type.State<&ObjectPoolPro::m_pool_key>("m_pool_key");
  type.State<&ObjectPoolPro::m_pkg_name>("m_pkg_name");
  type.State<&ObjectPoolPro::m_max_size>("m_max_size");
  type.State<&ObjectPoolPro::m_min_size>("m_min_size");
  type.State<&ObjectPoolPro::m_can_remove>("m_can_remove");
  type.State<&ObjectPoolPro::m_update_rate>("m_update_rate");
  type.State<&ObjectPoolPro::cur_update_seq>("cur_update_seq");
  type.State<&ObjectPoolPro::OnObjectDeleted>("OnObjectDeleted");
  type.State<&ObjectPoolPro::remove_func>("remove_func");
  type.State<&ObjectPoolPro::check_can_remove>("check_can_remove");
  // Each read of the first five copies a whole container, so a loop should read such a property
  // once and keep the result. m_obj_pool differs: it goes through GetObjectHash, the same function
  // that is also registered as a method.
  type.ExtensionProperty<&CopyOfLists<&ObjectPoolPro::m_trans_hash>>("m_trans_hash")
      .ExtensionProperty<&CopyOfMember<&ObjectPoolPro::m_assetbundle_dic>>("m_assetbundle_dic")
      .ExtensionProperty<&CopyOfMember<&ObjectPoolPro::assetbundle_obj_hash>>("assetbundle_obj_hash")
      .ExtensionProperty<&CopyOfMember<&ObjectPoolPro::obj_assetbundle_hash>>("obj_assetbundle_hash")
      .ExtensionProperty<&CopyOfMember<&ObjectPoolPro::ab_white_list>>("ab_white_list")
      .Property<&ObjectPoolPro::GetObjectHash>("m_obj_pool");
  DescribeLoads(type);
  DescribePoolOperations(type);
  DescribePoolLoading(type);
}

void ObjectPoolPro::DescribeLoads(TypeInfo<ObjectPoolPro>& type) {
  using Pool = ObjectPoolPro;
  // One stage feeds two properties. With a single entry of path "a" in flight in m_bundleLoads,
  // the keys are ["a"] and the dictionary maps "a" to the request of that entry.
  DescribeInFlight<&Pool::m_bundleLoads>(type, "assetbundle_create_request_keys", "assetbundle_create_request_dic");
  DescribeInFlight<&Pool::m_assetLoads>(type, "assetbundle_request_keys", "assetbundle_request_dic");
  DescribeInFlight<&Pool::m_resourceLoads>(type, "resource_request_keys", "resource_request_dic");
  // It has to be constexpr to serve as a template argument below. An entry with package "ui" and
  // path "a" becomes the key "a" with the value ABCreate{"ui", "a"}.
  constexpr auto waitingBundles = [](Pool& pool) {
    return ByPath(pool.m_bundleLoads.Waiting(), [](const LoadStage::Entry& load) {
      return ABCreate{load.package, load.path};
    });
  };
  // Waiting bundles and assets have a dictionary beside their list, waiting resources only the
  // list. The asset dictionary maps a path to the entry's bundle. m_retry_hash shows the failures
  // of the object waiters alone, not those of the bundle waiters.
  type.ExtensionProperty<&WaitingPaths<&Pool::m_bundleLoads>>("ab_create_wait_keys")
      .ExtensionProperty<&WaitingPaths<&Pool::m_assetLoads>>("ab_wait_keys")
      .ExtensionProperty<&WaitingPaths<&Pool::m_resourceLoads>>("rc_wait_list")
      .ExtensionProperty<waitingBundles>("ab_create_wait_dic")
      .ExtensionProperty<[](Pool& pool) { return ByPath(pool.m_assetLoads.Waiting(), &LoadStage::Entry::bundle); }>(
          "ab_wait_dic")
      .ExtensionProperty<[](Pool& pool) { return pool.m_objectWaiters.Callbacks(); }>("obj_callback_dic")
      .ExtensionProperty<[](Pool& pool) { return pool.m_bundleWaiters.Callbacks(); }>("ab_callback_dic")
      .ExtensionProperty<[](Pool& pool) { return pool.m_objectWaiters.failures; }>("m_retry_hash");
}

void DescribeAssetPools(Engine::ClassRegistry& registry) {
  registry.Add<ABCreate>();
  registry.Add<ObjectPoolPro>();
}
