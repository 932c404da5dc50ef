#pragma once

#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/scene/Routine.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

// Shows a sequence of texts, or counts, on its node's canvas text or else its kit label, while the node's scale
// changes. The sequence starts whenever the component is enabled.
class MVTweenLabel final : public Engine::Component {
 public:
  // One text of a sequence, with its seconds and the scale that the node reaches meanwhile, and keeps.
  struct TweenParam {
    std::string text;
    float scale = 0, showTime = 0;

    static void Describe(Engine::TypeInfo<TweenParam>& type);
  };

  static void Describe(Engine::TypeInfo<MVTweenLabel>& type);

  // A sequence of one text, on the node's own component or a new one.
  static MVTweenLabel* Begin(Engine::Node& go, std::string text, float scale, float showTime);

  // The texts of the sequence, each with its seconds and the scale that the node reaches meanwhile, and keeps.
  std::vector<TweenParam> tweenParams;
  Engine::Listeners<> onFinished;  // of a sequence, not of a count

  // Counts up on its own node, in `showTime` seconds of real time; numbers that no frame has time for are left out. At
  // the end the component removes itself.
  void TweenNum(Engine::Node* go, int32_t fromNum, int32_t toNum, float scale, float showTime);
  // Replaces the functions that hear of the end; nil removes them.
  void SetOnFinished(Engine::Callback<void()> callback) { onFinished.Set(std::move(callback)); }
  // Stops the sequence, without telling anybody.
  void EndShowTween() { m_sequence.Stop(); }
  // Tells that the sequence has ended. It goes on.
  void FinishShowTween() { onFinished(); }

  void OnEnabled() override;

 private:
  Engine::Routine ShowSequence();
  Engine::Routine Count(float showTime);
  void Show(const std::string& text);

  Engine::RoutineHandle m_sequence;
  float m_scale = 1;
  int64_t m_first = 0, m_count = 0;  // of the numbers to count through
};
