#pragma once

#include <string>
#include <vector>

#include "engine/scene/Node.h"
#include "engine/scene/Routine.h"
#include "engine/values/Listeners.h"
#include "engine/values/TypeInfoFwd.h"

// Shows a sequence of texts, or counts, on its node's canvas text or else its kit label, with a pulse of the node's
// scale. The sequence starts whenever the component is enabled.
class MVTweenLabel final : public Engine::Component {
 public:
  // One text of a sequence, with the scale of its pulse and its seconds.
  struct TweenParam {
    std::string text;
    float scale = 0, showTime = 0;

    static void Describe(Engine::TypeInfo<TweenParam>& type);
  };

  static void Describe(Engine::TypeInfo<MVTweenLabel>& type);

  // A sequence of one text, on the node's own component or a new one.
  static MVTweenLabel* Begin(Engine::Node& go, std::string text, float scale, float showTime);

  // The texts of the sequence, each with the scale of its pulse and its seconds.
  std::vector<TweenParam> tweenParams;
  Engine::Listeners<> onFinished;  // of a sequence, not of a count

  // Counts on its own node, in real time and one number a frame. At the end the component removes itself.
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
