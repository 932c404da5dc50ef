#pragma once

#include <vector>

#include "engine/scene/Routine.h"
#include "services/ads/VideoAdvertisementGenerator.h"

// Keeps a small stock of loaded rewarded videos for the scripts, and shows them. Always held by a shared_ptr.
//
// While the stock is short it makes a pass over its generators in the order of their priority, until one loads. A pass
// in which all fail is retried only after EnableRetry. The scripts' callbacks come half a second of game time late,
// never from inside a call. A generator may answer inside Load, so every step here can be re-entered.
class VideoAdvertisementManager : public std::enable_shared_from_this<VideoAdvertisementManager> {
 public:
  using Generator = std::shared_ptr<IVideoAdvertisementGenerator>;
  using LoadFailedListener =
      Engine::Callback<void(int32_t leftRetryCount, bool finished, int32_t priority, std::string error)>;
  using LoadedListener = Engine::Callback<void(int32_t loadedCount, int32_t priority)>;
  using PriorityListener = Engine::Callback<void(int32_t priority)>;

  static constexpr int64_t CHECK_OFFSET =
      600'000;  // an advertisement is replaced so many milliseconds before it expires

  // Runs the manager's waits. Either of the two may end before the other.
  class HelpBehavior : public Engine::Component {
   public:
    using Work = std::function<void(VideoAdvertisementManager*)>;  // gets null when the manager has ended

    Engine::RoutineHandle After(int64_t milliseconds, Work work);

    std::weak_ptr<VideoAdvertisementManager> mManagerReference;
    Engine::RoutineHandle mRetry;

    static void Describe(Engine::TypeInfo<HelpBehavior>& type);

   private:
    Engine::Routine Wait(int64_t milliseconds, Work work);
  };

  // The cache count is how many to hold beyond the next one. Without a node the shared one of the ads is taken.
  VideoAdvertisementManager(std::vector<Generator> generators, Engine::Node* sceneObject, int32_t cacheCount);
  VideoAdvertisementManager(Generator generator, Engine::Node* sceneObject, int32_t cacheCount)
      : VideoAdvertisementManager(std::vector{std::move(generator)}, sceneObject, cacheCount) {}
  ~VideoAdvertisementManager();
  VideoAdvertisementManager(const VideoAdvertisementManager&) = delete;
  VideoAdvertisementManager& operator=(const VideoAdvertisementManager&) = delete;

  // A place where the scripts keep theirs.
  static std::shared_ptr<VideoAdvertisementManager>& Instance();

  void Load(bool reset);  // `reset` restores the retries
  bool IsLoaded();        // drops a first advertisement that has become invalid
  // Shows the first advertisement of the stock. False when there is none, when that one has become invalid and is
  // dropped, or while one is on the screen.
  bool Show();
  // Drops the stock and all waits; nothing more is loaded until Load is called. An advertisement that is being shown
  // lives until its result, which the listeners hear only when Load was called again.
  void Stop();
  // Stop was called, and Load has not been called since.
  bool IsStopped() const { return mIsStopped; }
  // An advertisement is on the screen.
  bool IsShowing() const { return m_showing != nullptr; }
  int32_t GetCurrentLoadedAdvertisementPriority();  // or -1

  // The first `increaseCount` retries wait 1, 2, ... times `increaseInterval`, the others `fixedRetryInterval`
  // milliseconds.
  VideoAdvertisementManager* EnableRetry(int32_t fixedRetryCount, int32_t fixedRetryInterval, int32_t increaseCount,
                                         int32_t increaseInterval);
  // Loads no more from the network with that priority.
  void DisableGeneratorByPriority(int32_t priority);
  // The next pass asks the network with that priority again. None begins by this.
  void EnableGeneratorByPriority(int32_t priority);
  // Whether the network with that priority is used.
  bool IsGeneratorEnable(int32_t priority);

  // Scripts set these through SetOn...Listener.
  LoadFailedListener mOnLoadAdvertisementFailedListener;
  Engine::Callback<void()> mOnNoAdvertisementAvailableListener;
  LoadedListener mOnLoadAdvertisementSuccessfullyListener;
  PriorityListener mOnAdvertisementPerformCompleteListener, mOnAdvertisementPerformFailedListener;
  PriorityListener mOnAdvertisementClickListener;

  static void Describe(Engine::TypeInfo<VideoAdvertisementManager>& type);

 private:
  using Advertisement = std::shared_ptr<IVideoAdvertisement>;
  using Event = IVideoAdvertisement::Event;

  int64_t Shortfall() const;  // how many are missing from the stock; negative when there are too many
  void LoadNewAdvertisement(bool force);
  bool LoadNewAdvertisementIfNecessary();
  void LoadNextPriorityAdvertisement();
  void OnLoadAdvertisementFailed(const std::string& message);
  void ScheduleRetry();
  void Retry();
  void RestoreRetries();
  void NotifyLoaded();

  void Handle(Event event, const Advertisement& advertisement, const std::string& message);
  void OnLoadSucceeded(const Advertisement& advertisement);
  void OnLoadFailed(const Advertisement& advertisement, const std::string& message);
  void OnPerformed(const Advertisement& advertisement, const PriorityListener& listener);
  void OnVerified(const Advertisement& advertisement, const char* line, const char* warningWhenAbsent);
  void OnInvalid(const Advertisement& advertisement);

  void ReplaceInvalidAdvertisementLater(const Advertisement& advertisement);
  void RemoveOneWillInvalidAdvertisement();
  bool RemoveLoaded(Advertisement advertisement);
  void DropLoaded(Advertisement advertisement);

  template <class... Args>
  void TellLater(const Engine::Callback<void(Args...)>& callback, std::type_identity_t<Args>... args);
  HelpBehavior* GetHelpBehavior();
  IVideoAdvertisementGenerator* FindGenerator(int32_t priority) const;
  IVideoAdvertisementGenerator* LegalGenerator(int32_t priority) const;  // logs when there is none

  const int32_t mCacheCount;
  const Engine::Ref<Engine::Node> mSceneObject;
  const std::vector<Generator> mPriorityGeneratorList;
  int32_t mCurrentPriority = -1;  // of the generator that was asked last
  // A singleton stands in the loaded list once for each request that it serves.
  std::vector<Advertisement> mInLoadingAdvertisementList, mLoadedAdvertisementList, mPerformedAdvertisementList;
  Advertisement m_showing;

  bool mIsRetryEnable = false;
  int32_t mFixedRetryInterval = 0, mRetryCount = 0, mLeftRetryCount = 0;
  int32_t mIncreaseInterval = 0, mIncreaseCount = 0, mIncreaseLeftRetryCount = 0;

  Engine::Ref<HelpBehavior> mHelpBehaviorReference;
  bool mIsStopped = false, mHasAdvertisementInLoadingAfterStopped = false;
};
