#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <vector>

#include "core/value.h"

// Named events: one module listens to a name, another fires it. Timers are events that time fires.
namespace qv {

// An object that travels with an event, such as a message of the server.
class EventObject {
 public:
  EventObject() = default;
  template <typename Type>
  EventObject(std::shared_ptr<Type> object)
      : content(std::move(object)), type(typeid(std::remove_const_t<Type>)) {}

  // The object when it is of this very type, else nullptr.
  template <typename Type>
  const Type* as() const {
    return type == typeid(Type) ? static_cast<const Type*>(content.get()) : nullptr;
  }

 private:
  std::shared_ptr<const void> content;
  std::type_index type = typeid(void);
};

// What a fire hands to every listener.
struct EventArguments {
  std::vector<Value> values;
  EventObject object;

  // The value at a place counted from 0, or nil.
  const Value& operator[](size_t place) const;
};

// The function of a listener; it may leave the arguments out.
class EventFunction {
 public:
  template <typename Function>
  requires(!std::is_same_v<std::decay_t<Function>, EventFunction>) EventFunction(Function function) {
    if constexpr (std::is_invocable_v<Function&, const EventArguments&>) {
      call = std::move(function);
    } else {
      call = [function = std::move(function)](const EventArguments&) mutable { function(); };
    }
  }
  void operator()(const EventArguments& arguments) const { call(arguments); }

 private:
  std::function<void(const EventArguments&)> call;
};

// Fires an event again and again, a number of times, or once. It starts when it is handed to an event, sees
// the time of the frames, and drops whatever goes beyond its interval.
struct Timer {
  // Timers with a name share the event of that name; a later one replaces the earlier one there.
  static Timer Always(double interval, std::string name = "");
  static Timer Times(double interval, int count);
  static Timer Once(double interval) { return Times(interval, 1); }

  double Interval = 0;
  int RepeatCount = 0;
  bool AlwaysRepeat = false;
  std::string Name;
  double CurTime = 0;    // since the last firing
  double TotalTime = 0;  // since the start
};

// What closes together: a screen holds a scope, opens its events and timers under it, and when the screen
// goes, nothing that listened under the scope is called again.
class EventScope {
 public:
  EventScope();
  ~EventScope();
  EventScope(const EventScope&) = delete;
  EventScope& operator=(const EventScope&) = delete;

 private:
  friend class Event;
  friend class EventSystem;
  struct Content;
  std::shared_ptr<Content> content;
};

// The scope of listeners that name none. It never closes.
EventScope& GlobleScope();

// An event: listeners in the order in which they came, behind triggers that must all agree before any is
// called.
//
// While it fires, listeners may come and go: one that goes before its turn is not called, one that comes is.
class Event {
 public:
  using Trigger = std::function<bool(Event& event, const EventArguments& arguments)>;

  std::string Name;
  // When it has a value, listeners get it in front of the other arguments. A trigger may set it.
  Value ExtraData;

  // Adds a listener and answers its number. Its scope may go at any time; then it is never called again.
  int Bind(EventFunction function, EventScope& scope = GlobleScope());
  void Unbind(int listener);
  void BindTrigger(Trigger trigger);

  // Asks the triggers in turn. One that fails is reported and refuses.
  bool Check(const EventArguments& arguments);
  // Calls the listeners if the triggers agree, and says whether they did.
  bool Fire(const EventArguments& arguments);

  int ResponserCount() const;
  int TriggerCount() const { return static_cast<int>(triggers.size()); }

 private:
  friend class EventSystem;
  struct Responser;

  void call(const EventArguments& arguments);
  void forgetGone();
  // Moves its timer on. False when a counted timer has made its last firing.
  bool update(double dt);

  std::vector<std::shared_ptr<Responser>> responsers;
  std::vector<Trigger> triggers;
  std::shared_ptr<Timer> timer;
  std::weak_ptr<EventScope::Content> scope;
  int walks = 0;  // fires under way
};

// One listener of one event, to stop it with. Of a timer, `event` is the name for CloseTimer.
struct Listener {
  std::string event;
  int number = 0;
};

// Listens to a name. An event that nobody has opened yet is opened under the scope and closes with it.
Listener ListenEvent(std::string_view name, EventFunction function, EventScope& scope = GlobleScope());

// Ends one listener. The last one closes its event. False when no event of that name is open. Dormant:
// listeners end with their scopes.
bool StopListenEvent(const Listener& listener);

// Calls everyone who listens to the name now: FireEvent("Chat", {channel, text}). An event that has a timer
// is fired by the timer alone.
void FireEvent(std::string_view name, std::vector<Value> values = {}, EventObject object = {});

// Closes the event for all its listeners.
void CloseEvent(std::string_view name);

// Closes every event that was first opened under the scope. The scope may be used again.
void CloseScope(EventScope& scope);

// Gives the event a timer and a trigger that decides each time whether the listeners are called.
void AddTriggerEvent(std::string_view name, Timer timer, Event::Trigger trigger,
                     EventScope& scope = GlobleScope());

// Calls the function whenever the timer fires, with the seconds since the last firing and since the start.
Listener ListenTimer(Timer timer, EventFunction function, EventScope& scope = GlobleScope());
void CloseTimer(std::string_view name);

// Writes what is known of an open event to the log, for whoever looks for a fault.
void PrintEvent(std::string_view name);

// Moves all timers on. The frame loop calls it once a frame.
void UpdateEventSystem(double dt);

// Closes everything, as at the start of the client.
void resetEventSystem();

}  // namespace qv
