#include "event/event.h"

#include <algorithm>
#include <map>
#include <set>

#include "core/debug/framelocals.h"
#include "host/log.h"
#include "host/protect.h"

namespace qv {

namespace {
int lastNumber = 0;  // of listeners and of timers without a name
}  // namespace

const Value& EventArguments::operator[](size_t place) const {
  return place < values.size() ? values[place] : nil;
}

Timer Timer::Always(double interval, std::string name) {
  Timer timer;
  timer.Interval = interval;
  timer.AlwaysRepeat = true;
  timer.Name = std::move(name);
  return timer;
}

Timer Timer::Times(double interval, int count) {
  Timer timer;
  timer.Interval = interval;
  timer.RepeatCount = count;
  return timer;
}

// The names of the events that were first opened under a scope. It lives exactly as long as the scope.
struct EventScope::Content {
  std::set<std::string, std::less<>> events;
};

struct Event::Responser {
  int number = 0;
  EventFunction function;
  std::weak_ptr<EventScope::Content> scope;
  bool unbound = false;

  bool gone() const { return unbound || scope.expired(); }
};

int Event::Bind(EventFunction function, EventScope& owner) {
  responsers.push_back(
      std::make_shared<Responser>(Responser{++lastNumber, std::move(function), owner.content}));
  return lastNumber;
}

void Event::Unbind(int listener) {
  for (const auto& responser : responsers) {
    if (responser->number == listener) responser->unbound = true;
  }
  forgetGone();
}

void Event::BindTrigger(Trigger trigger) {
  triggers.push_back(std::move(trigger));
}

int Event::ResponserCount() const {
  return static_cast<int>(std::count_if(responsers.begin(), responsers.end(),
                                        [](const auto& responser) { return !responser->gone(); }));
}

void Event::forgetGone() {
  // A fire under way counts on the places of the list.
  if (walks > 0) return;
  std::erase_if(responsers, [](const auto& responser) { return responser->gone(); });
}

bool Event::Check(const EventArguments& arguments) {
  // By place and by copy, since a trigger may add another.
  for (size_t i = 0; i < triggers.size(); ++i) {
    Trigger trigger = triggers[i];
    try {
      if (!trigger(*this, arguments)) return false;
    } catch (const std::exception& failure) {
      host::KorvaxLog(std::string("Error:Trigger") + failure.what());
      return false;
    }
  }
  return true;
}

bool Event::Fire(const EventArguments& arguments) {
  if (!Check(arguments)) return false;
  call(arguments);
  return true;
}

void Event::call(const EventArguments& arguments) {
  struct Walk {
    Event& event;
    explicit Walk(Event& event) : event(event) { ++event.walks; }
    ~Walk() {
      --event.walks;
      event.forgetGone();
    }
  } walk(*this);
  const FrameLocals locals([&] {
    Value values = Value::list();
    for (const Value& value : arguments.values) values.append(value);
    return Value::record({{"event", Name}, {"arguments", values}});
  });
  for (size_t i = 0; i < responsers.size(); ++i) {
    std::shared_ptr<Responser> responser = responsers[i];
    if (responser->gone()) continue;
    if (ExtraData.isNil()) {
      responser->function(arguments);
    } else {
      EventArguments extended = arguments;
      extended.values.insert(extended.values.begin(), ExtraData);
      responser->function(extended);
    }
  }
}

bool Event::update(double dt) {
  std::shared_ptr<Timer> running = timer;
  if (!running->AlwaysRepeat && running->RepeatCount <= 0) return false;
  running->CurTime += dt;
  running->TotalTime += dt;
  if (running->CurTime < running->Interval) return true;
  EventArguments arguments{{running->CurTime, running->TotalTime}, {}};
  // The firing counts as made before the listeners run, so one that fails does not fire for ever.
  running->CurTime = 0;
  if (!Check(arguments)) return true;
  if (!running->AlwaysRepeat) --running->RepeatCount;
  call(arguments);
  return true;
}

// The open events by name. An event has either no timer, and is fired by name, or a timer that alone fires
// it.
class EventSystem {
 public:
  static EventSystem& instance() {
    // Never destroyed: scopes that live as long as the program close after it.
    static auto* system = new EventSystem();
    return *system;
  }

  std::shared_ptr<Event> find(std::string_view name) const {
    auto found = events.find(name);
    return found == events.end() ? nullptr : found->second;
  }

  // The open event of that name, or a new one that belongs to the scope.
  std::shared_ptr<Event> open(std::string_view name, EventScope& scope) {
    if (auto event = find(name)) return event;
    auto event = std::make_shared<Event>();
    event->Name = name;
    event->scope = scope.content;
    scope.content->events.insert(event->Name);
    events[event->Name] = event;
    return event;
  }

  void close(std::string_view name) {
    auto event = find(name);
    if (!event) return;
    if (auto scope = event->scope.lock()) scope->events.erase(event->Name);
    events.erase(event->Name);
  }

  void closeAll(EventScope& scope) {
    // By copy, since closing takes the names off the scope.
    for (const std::string& name : std::set<std::string, std::less<>>(scope.content->events)) close(name);
  }

  // Closes an event that nobody listens to and nothing fires any more.
  void closeIfUnused(const std::shared_ptr<Event>& event) {
    if (event->ResponserCount() == 0 && !event->timer && event->triggers.empty() &&
        find(event->Name) == event) {
      close(event->Name);
    }
  }

  void setTimer(Event& event, Timer timer) { event.timer = std::make_shared<Timer>(std::move(timer)); }

  void fire(std::string_view name, const EventArguments& arguments) {
    auto event = find(name);
    if (event && !event->timer && event->ResponserCount() > 0) event->Fire(arguments);
  }

  // A scope has gone, and its listeners with it.
  void forgetGone() {
    std::vector<std::shared_ptr<Event>> all;
    for (const auto& [name, event] : events) all.push_back(event);
    for (const auto& event : all) {
      event->forgetGone();
      closeIfUnused(event);
    }
  }

  void update(double dt) {
    passed += dt;
    if (passed < updateInterval) return;
    double time = passed;
    passed = 0;
    std::vector<std::shared_ptr<Event>> timed;
    for (const auto& [name, event] : events) {
      if (event->timer && event->ResponserCount() > 0) timed.push_back(event);
    }
    for (const auto& event : timed) {
      // A listener before it may have closed it or ended its last listener.
      if (find(event->Name) != event || event->ResponserCount() == 0) continue;
      bool goesOn = true;
      host::protect([&] { goesOn = event->update(time); });
      if (!goesOn) close(event->Name);
    }
  }

  void print(std::string_view name) const {
    auto event = find(name);
    if (!event) return;
    auto scope = event->scope.lock();
    char identity[32];
    std::snprintf(identity, sizeof identity, "%p", static_cast<const void*>(scope.get()));
    host::KorvaxLog("event name:" + event->Name);
    host::KorvaxLog(std::string("event scope:") + identity);
    host::KorvaxLog("event responsers:" + std::to_string(event->ResponserCount()));
    host::KorvaxLog("event triggers:" + std::to_string(event->TriggerCount()));
    if (!event->timer) return;
    host::KorvaxLog("event Timer:");
    host::KorvaxLog("\tInterval:" + textOf(event->timer->Interval));
    host::KorvaxLog("\tRepeatCount:" + std::to_string(event->timer->RepeatCount));
    host::KorvaxLog(std::string("\tAlwaysRepeat:") + (event->timer->AlwaysRepeat ? "true" : "false"));
    host::KorvaxLog("\tCurTime:" + textOf(event->timer->CurTime));
  }

  void reset() {
    while (!events.empty()) close(std::string(events.begin()->first));
    passed = 0;
  }

 private:
  // Shorter frames gather until this much time has passed.
  static constexpr double updateInterval = 0.01;

  std::map<std::string, std::shared_ptr<Event>, std::less<>> events;
  double passed = 0;
};

EventScope::EventScope() : content(std::make_shared<Content>()) {}

EventScope::~EventScope() {
  EventSystem::instance().closeAll(*this);
  content.reset();
  EventSystem::instance().forgetGone();
}

EventScope& GlobleScope() {
  static auto* scope = new EventScope();
  return *scope;
}

Listener ListenEvent(std::string_view name, EventFunction function, EventScope& scope) {
  if (name.empty()) {
    host::KorvaxLog("listen event no event");
    return {};
  }
  auto event = EventSystem::instance().open(name, scope);
  return {event->Name, event->Bind(std::move(function), scope)};
}

bool StopListenEvent(const Listener& listener) {
  auto event = EventSystem::instance().find(listener.event);
  if (!event) return false;
  event->Unbind(listener.number);
  EventSystem::instance().closeIfUnused(event);
  return true;
}

void FireEvent(std::string_view name, std::vector<Value> values, EventObject object) {
  EventSystem::instance().fire(name, {std::move(values), std::move(object)});
}

void CloseEvent(std::string_view name) {
  EventSystem::instance().close(name);
}

void CloseScope(EventScope& scope) {
  EventSystem::instance().closeAll(scope);
}

void AddTriggerEvent(std::string_view name, Timer timer, Event::Trigger trigger, EventScope& scope) {
  if (name.empty()) {
    host::KorvaxLog("add Trigger no eventname");
    return;
  }
  auto event = EventSystem::instance().open(name, scope);
  EventSystem::instance().setTimer(*event, std::move(timer));
  if (trigger) event->BindTrigger(std::move(trigger));
}

Listener ListenTimer(Timer timer, EventFunction function, EventScope& scope) {
  // No two timers without a name ever share one, so closing an old one cannot hit a new one.
  std::string name = timer.Name.empty() ? "Timer_" + std::to_string(++lastNumber) : timer.Name;
  auto event = EventSystem::instance().open(name, scope);
  int number = event->Bind(std::move(function), scope);
  EventSystem::instance().setTimer(*event, std::move(timer));
  return {name, number};
}

void CloseTimer(std::string_view name) {
  CloseEvent(name);
}

void PrintEvent(std::string_view name) {
  EventSystem::instance().print(name);
}

void UpdateEventSystem(double dt) {
  EventSystem::instance().update(dt);
}

void resetEventSystem() {
  EventSystem::instance().reset();
}

}  // namespace qv
