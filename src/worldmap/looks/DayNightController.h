#pragma once

#include <cstdint>

#include "engine/render/SceneSettings.h"

namespace WorldMap {

// What the two controllers share. A time of day runs from 0, the night, to 1 and back, by one step in each second of
// game time, and blends the ambient light, the fog and the global shader colour "_DayNightColor". The default colours
// have channels up to 255; scenes bring their own.
class DayNightCycle : public Engine::Component {
 public:
  static void Describe(Engine::TypeInfo<DayNightCycle>& type);

  float updateDayRateInSeconds = 60, updateAllDayRateInSeconds = 120, updateNightRateInSeconds = 60;
  float currentTimeOfDay = 0;
  int32_t flag = 1;            // the direction of the time of day
  float secondsInFullDay = 0;  // the sum of the three durations, as of the last step
  Engine::Colour ambientDayColor{156, 156, 156, 255}, ambientNightColor{39, 67, 106, 255};
  Engine::Colour fogDayColor{215, 242, 255, 255}, fogNightColor{15, 47, 80, 255};
  Engine::Colour goDayColor{215, 242, 255, 255}, goNightColor{15, 47, 80, 255};

  void UpdateCycle();  // shows the time of day, then takes a step
  void UpdateFX();

  void OnEnabled() override;
  void OnDisabled() override { CancelCalls("UpdateCycle"); }

 protected:
  // A time of day. The three phases don't join, so the light jumps between them.
  struct Daylight {
    float blend;       // 0 is night, 1 is day
    float nightShare;  // of the whole cycle
    bool isNight;

    float Intensity(float min, float max) const;
    Engine::Colour Light(Engine::Colour night, Engine::Colour day) const;
  };

  DayNightCycle() = default;
  void BeginCycle();
  virtual void ShowLights(const Daylight&) {}

 private:
  Daylight Now() const;

  bool m_hasBegun = false;
};

}  // namespace WorldMap

// The cycle of a scene with real-time lights: it drives a sun and a fill light, too.
class DayNightController final : public WorldMap::DayNightCycle {
 public:
  static void Describe(Engine::TypeInfo<DayNightController>& type);

  Engine::Ref<Engine::Light> sun, fillLight;
  Engine::Colour dayColor{255, 255, 255, 255}, nightColor{116, 185, 248, 255};
  Engine::Colour fillDayColor{255, 255, 255, 255}, fillNightColor{186, 155, 236, 255};
  float maxIntensity = 1.3f, minIntensity = 0.5f;
  float maxFillIntensity = 0.8f, minFillIntensity = 0.1f;

  void OnStart() override { BeginCycle(); }

 private:
  void ShowLights(const Daylight& daylight) override;
};

// The cycle of a scene with baked lighting. In a build without Const::NEED_DAYNIGHT it stays white.
class DayNightControllerBaked final : public WorldMap::DayNightCycle {
 public:
  static void Describe(Engine::TypeInfo<DayNightControllerBaked>& type);

  void OnStart() override;
};
