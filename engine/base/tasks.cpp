/*
 * Runs work on up to four detached threads and brings results back to the main thread. Work goes
 * straight to the pool, or into a named line whose entries run one after another. Completions and
 * other posted work collect in a queue that runs only when the main thread calls DrainMainThread.
 * The pool, the lines and the queue each have their own mutex, none of which is held while work
 * runs; the awaited owners have none, as only the main thread touches them.
 */
#include "engine/base/tasks.h"

#include <unistd.h>

#include <algorithm>
#include <cassert>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>
#include <unordered_map>

#include "engine/base/signal.h"

namespace engine {
namespace {

// Workers live as long as the process. Nothing here is ever destroyed, as work may still arrive while the program's
// other statics end.
class Workers {
 public:
  void Add(std::function<void()> work) {
    std::scoped_lock lock(mutex_);
    waiting_.push_back(std::move(work));
    // Starts a thread only when more work waits than threads are idle: with one idle and two
    // waiting, a second one starts.
    if (idle_ < static_cast<int>(waiting_.size()) && started_ < kMost) {
      if (started_++ == 0) std::atexit(Tasks::FinishAll);  // what was asked for is done, also when main just returns
      std::thread([this] { Serve(); }).detach();
    }
    more_.notify_one();
  }
  // Must not be called from work in the pool: that work counts as busy itself, so the wait would
  // never end.
  void Finish() {
    std::unique_lock lock(mutex_);
    done_.wait(lock, [this] { return waiting_.empty() && busy_ == 0; });
  }

 private:
  void Serve() {
    std::unique_lock lock(mutex_);
    for (;;) {
      ++idle_;
      more_.wait(lock, [this] { return !waiting_.empty(); });
      --idle_, ++busy_;
      auto work = std::move(waiting_.front());
      waiting_.pop_front();
      lock.unlock();
      // Nothing is caught here, so an exception would end the program. What is added to the pool
      // has to deal with its own.
      work();
      // Lets go of what the work captured while the lock is open, as a destructor may add work and
      // need the mutex. It still counts as busy, so Finish waits for this too.
      work = nullptr;
      lock.lock();
      if (--busy_ == 0 && waiting_.empty()) done_.notify_all();
    }
  }
  static constexpr int kMost = 4;
  std::mutex mutex_;
  std::condition_variable more_, done_;
  std::deque<std::function<void()>> waiting_;
  int idle_ = 0, busy_ = 0, started_ = 0;
};
Workers& Pool() {
  static auto* pool = new Workers;
  return *pool;
}

struct Lines {
  std::mutex mutex;
  std::map<std::string, std::deque<std::function<void()>>> waiting;  // a line is here for as long as it is served
};
Lines& AllLines() {
  static auto* lines = new Lines;
  return *lines;
}
void ServeLine(const std::string& line) {
  auto& [mutex, waiting] = AllLines();
  std::unique_lock lock(mutex);
  for (auto at = waiting.find(line); !at->second.empty();) {
    const auto work = std::move(at->second.front());
    at->second.pop_front();
    lock.unlock();
    try {
      work();
    } catch (...) {
      LogException(line.c_str());
    }
    lock.lock();
  }
  // Still under the lock that found the line empty. RunInLine therefore either adds to a line that
  // is being served or opens a new one, and no entry is left behind.
  waiting.erase(line);
}

struct Queue {
  std::mutex mutex;
  std::condition_variable more;
  std::vector<std::function<void()>> posted;
};
Queue& MainQueue() {
  static auto* queue = new Queue;
  return *queue;
}

// References are for the main thread only, so owners stay here and workers carry a number.
struct Awaited {
  Ref<Tracked> owner;
  std::function<void()> done;
};
std::unordered_map<Subscription, Awaited>& AllAwaited() {
  static auto* awaited = new std::unordered_map<Subscription, Awaited>;
  return *awaited;
}

}  // namespace

std::future<void> Tasks::Run(std::function<void()> work) {
  // packaged_task can only be moved while std::function needs something copyable, hence the shared
  // pointer. An exception from the work ends up in the future.
  auto task = std::make_shared<std::packaged_task<void()>>(std::move(work));
  auto future = task->get_future();
  Pool().Add([task] { (*task)(); });
  return future;
}

void Tasks::Run(Tracked& owner, std::function<void()> work, std::function<void()> done, const std::string& line) {
  assert(IsMainThread());  // work that brings more work along posts it there
  const Subscription id = NextSubscription();
  AllAwaited()[id] = {&owner, std::move(done)};
  auto all = [id, work = std::move(work)] {
    try {
      work();
    } catch (...) {
      LogException("background task");
    }
    OnMainThread([id] {
      // Taken out of the map before the call, so done may start further tasks. It also runs after
      // work that threw, but not once the owner has ended; the work itself runs either way.
      const auto node = AllAwaited().extract(id);
      if (node.mapped().owner && node.mapped().done) node.mapped().done();
    });
  };
  if (line.empty()) Pool().Add(std::move(all));
  else RunInLine(line, std::move(all));
}

void Tasks::RunInLine(const std::string& line, std::function<void()> work) {
  auto& [mutex, waiting] = AllLines();
  std::scoped_lock lock(mutex);
  const auto [at, isNew] = waiting.try_emplace(line);
  at->second.push_back(std::move(work));
  // Only the first entry of a line brings in a worker, which then stays until the line is empty.
  // Later entries just queue up behind it.
  if (isNew) Pool().Add([line] { ServeLine(line); });
}

void Tasks::OnMainThread(std::function<void()> work) {
  std::scoped_lock lock(MainQueue().mutex);
  MainQueue().posted.push_back(std::move(work));
  MainQueue().more.notify_one();
}

// Returns early as soon as something is posted, but runs none of it; that is left to
// DrainMainThread.
void Tasks::WaitForMainThread(float seconds) {
  std::unique_lock lock(MainQueue().mutex);
  MainQueue().more.wait_for(lock, std::chrono::duration<float>(seconds), [] { return !MainQueue().posted.empty(); });
}

void Tasks::DrainMainThread() {
  assert(IsMainThread());
  std::vector<std::function<void()>> now;
  for (;;) {
    {
      std::scoped_lock lock(MainQueue().mutex);
      if (MainQueue().posted.empty()) return;
      // Takes the whole batch at once, so work runs without the lock and may post more. What it
      // posts runs in the next round of this same call.
      now.swap(MainQueue().posted);
    }
    for (auto& work : now) {
      try {
        work();
      } catch (...) {
        LogException("work for the main thread");
      }
    }
    now.clear();
  }
}

bool Tasks::IsMainThread() {
  // On Linux the first thread's id equals the process id. The answer is kept per thread, so the
  // system is asked just once in each.
  static thread_local const bool isMain = gettid() == getpid();
  return isMain;
}

// Waits for the workers only; completions they have posted still need DrainMainThread.
void Tasks::FinishAll() { Pool().Finish(); }

}  // namespace engine
