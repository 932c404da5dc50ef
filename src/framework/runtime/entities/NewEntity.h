#pragma once

#include <memory>
#include <optional>

#include "engine/values/Callback.h"
#include "framework/runtime/entities/EntityBaseInfo.h"

namespace Engine {
class Renderer;
class Shader;
}  // namespace Engine

namespace MavoGame {

class NewEntity;
class Resource;
enum class eShaderType;
using EntityCallback = Engine::Callback<void(std::shared_ptr<NewEntity>)>;

// Something that is shown: a scene object made from a resource. It exists before its resource does, so the setters
// write the description, and the object too once there is one. Only colours, shaders and the render queue need the
// object. When the resource arrives, the object is made, the description applied and the creation callback called; it
// is also called, without an object, when the load failed or the list lacks the resource.
//
// EntityMgr makes entities, pools them and gives them to other callers later: keep the handle, not the entity.
class NewEntity : public std::enable_shared_from_this<NewEntity> {
 public:
  static constexpr Engine::Vector3 m_fastPos{1000, 0, 1000};  // where hidden objects are parked

  // Constructs the entity and starts its load, which keeps it alive until it is answered. A kind of somebody's own is
  // made with it, too, and needs neither the manager nor a handle.
  template <std::derived_from<NewEntity> T, class... Arguments>
  static std::shared_ptr<T> Make(Arguments&&... arguments) {
    auto entity = std::make_shared<T>(std::forward<Arguments>(arguments)...);
    static_cast<NewEntity&>(*entity).StartLoad();
    return entity;
  }
  NewEntity(int32_t handle, EntityCallback initEnd, eEntityType type, std::shared_ptr<EntityBaseInfo> baseInfo);
  virtual ~NewEntity() = default;

  // ---- Life ----
  // Out of the pool. The callback comes with the next update.
  virtual void Revive(int32_t handleId, EntityCallback initEnd, std::shared_ptr<EntityBaseInfo> baseInfo);
  // Its step in a frame. The program calls it.
  virtual void Update(float fTime, float fDTime);
  // Makes its node from the resource. The program calls it.
  virtual void InstantiateGameObject(Resource& res);
  virtual void UpdateBaseInfo(Resource& res);  // once, when the resource has arrived
  virtual void SetBaseInfo();                  // applies the description; also at each revival
  // Calls the creation callback, after the load or a revival. The program calls it.
  virtual void OnInited();
  // Its object is there.
  virtual bool IsInited() const { return m_object != nullptr; }
  // A resource that is still loading is handed back when it arrives, and then always with its cache time.
  virtual void Destroy(bool resCache);
  virtual void Stop();  // on the way into the pool

  // False once the resource has arrived, and for an entity that will never get one.
  bool IsLoading() const { return m_bNeedLoadResource && m_res; }
  // Two resources are deactivated as a whole when they are hidden, and are kept in the pool for an hour without a stop.
  static bool IsLongLived(int32_t resId) { return resId == 500002 || resId == 500003; }

  // ---- Placement ----
  void SetLayer(KedriLayer layer) { SetLayer(static_cast<int32_t>(layer)); }
  virtual void SetLayer(int32_t layer);                            // of the object and its renderers
  virtual void SetParent(Engine::Node* parent, bool bResetAngle);  // at the parent's origin; null changes nothing
  // Takes it from its parent to the top of the scene.
  void ClearBind();
  // In the world.
  void SetPos(Engine::Vector3 pos);
  // In the space of its parent.
  void SetLocalPos(Engine::Vector3 pos);
  // Turns it; degrees about each axis.
  virtual void SetDirection(Engine::Vector3 rotate);
  // Turns it; degrees about the upright axis.
  void SetDirection(float y) { NewEntity::SetDirection(Engine::Vector3(0, y, 0)); }
  // Turns it.
  virtual void SetRot(Engine::Quaternion rotate);
  // In the space of its parent, and in place of its template's own scale.
  void SetScale(Engine::Vector3 scale);
  // Hiding parks the object far away, and showing does not bring it back.
  virtual void SetShow(bool bActive, bool bStop);

  // Of the object, or of the description while there is none.
  virtual Engine::Vector3 GetPos() const;
  // The position that was set last, also while it is hidden far away.
  virtual Engine::Vector3 GetRealPos() const { return m_entityInfo->m_vPos; }
  // How it is turned.
  virtual Engine::Quaternion GetRotateQua() const;
  // Degrees about each axis.
  virtual Engine::Vector3 GetRotate() const;
  // In the space of its parent.
  virtual Engine::Vector3 GetScale() const;

  // Added to the sorting order of all that it draws.
  void SetOrder(int32_t layer);
  // The render queue of all its materials.
  void SetRenderQueue(int32_t queue);
  void SetColor(Engine::Colour color);  // writes "_Tint"
  void RestoreColor();                  // writes "_TintColor", which the shader effects change
  // Shows an effect on its surface, such as a fade, which takes so many seconds, and calls the function then. The
  // surface stays as it is by then until RemoveShader. Without `bAutoEnd` the effect also writes it anew in each frame.
  void SetShader(eShaderType type, Engine::Colour color, float time, bool bAutoEnd, Engine::Callback<void()> end);
  // Ends the effect on its surface.
  void RemoveShader();
  // Gives its materials their own shaders back.
  void RestoreShader();

  // Zero without a box collider.
  Engine::Vector3 GetBoxCenter() const;
  // Zero without a box collider.
  Engine::Vector3 GetBoxSize() const;
  // Takes its box collider away, so that rays and touches miss it.
  void RemoveBoxCollider();

  // From 0 to 1.
  float GetLoadProcess() const { return m_loadProcess; }
  // The bundle that it is made from, or nil.
  const std::shared_ptr<Resource>& GetResource() const { return m_res; }
  // What has been set of it: place, direction, size, layer.
  const std::shared_ptr<EntityBaseInfo>& GetEntityBaseInfo() const { return m_entityInfo; }
  // The layer of its node; 0 until it has loaded.
  int32_t GetLayer() const { return m_object ? m_entityInfo->m_ilayer : 0; }
  // Whether it is shown. A sound's SetShow doesn't change it.
  bool GetActive() const { return m_entityInfo->m_active; }
  // Its node; nil until it has loaded.
  Engine::Node* GetObject() const { return m_object; }
  // What kind of thing it shows.
  eEntityType GetEntityType() const { return m_entityType; }

  static void Describe(Engine::TypeInfo<NewEntity>& type);

  int32_t m_hid;  // 0 once it has been removed
  eEntityType m_entityType;
  Engine::Ref<Engine::Node> m_object;                         // scripts also know it as m_transform
  std::vector<Engine::Ref<Engine::Renderer>> m_listRenderer;  // inactive ones too
  float m_headPos = 0;                                        // the head height of the unit that it shows
  bool m_dead = false;
  float m_destoryTime = 0;  // seconds left in the pool

 protected:
  bool m_bNeedLoadResource = true;
  bool m_bRevive = false;  // the creation callback is due
  std::shared_ptr<Resource> m_res;
  std::shared_ptr<EntityBaseInfo> m_entityInfo;  // never null

 private:
  void StartLoad();
  void OnResourceArrived(const std::shared_ptr<Resource>& res);
  void SaveColors();

  EntityCallback m_entityInitNofity;
  std::optional<Engine::Vector3> m_localPos;  // set while there is no object
  float m_loadProcess = 0;
  bool m_LoadingDestory = false;
  // What each renderer had before the first change.
  std::vector<Engine::Colour> m_originalColorList;
  std::vector<Engine::Ref<Engine::Shader>> m_originalShaderList;
  std::vector<int32_t> m_orderList;
};

}  // namespace MavoGame
