#pragma once

#include "engine/time.h"

#include <chrono>
#include <functional>
#include <optional>
#include <string>

namespace ravoz {

// What the game is told about the machine it runs on. A test passes the record of a phone, a TV
// box or a game console.
struct Device {
    std::string platform = "linux";
    std::string platformVersion;
    std::string model;
    std::string architecture;
    std::string country;   // of the locale, such as "US"
    bool onDevice = true;  // false in a simulator
};

// Services that some devices have and others lack. An absent one is a null pointer.
struct MuteSwitch {
    virtual ~MuteSwitch() = default;
    virtual void ask(std::function<void(bool muted)> answer) = 0;
};
struct ReviewPrompt {
    virtual ~ReviewPrompt() = default;
    virtual void open() = 0;
};
struct CloudStore {
    virtual ~CloudStore() = default;
    virtual std::optional<std::string> read(const std::string& key) = 0;
    virtual void write(const std::string& key, const std::string& text) = 0;
};
struct Notifications {
    virtual ~Notifications() = default;
    virtual void registerForNotifications() = 0;
    virtual void setBadge(int number) = 0;  // on the game's icon
    virtual void cancelAll() = 0;
    virtual void schedule(std::chrono::seconds fromNow, const std::string& text, int badge) = 0;
};

struct DeviceServices {
    MuteSwitch* muteSwitch = nullptr;
    ReviewPrompt* reviewPrompt = nullptr;
    CloudStore* cloudStore = nullptr;
    Notifications* notifications = nullptr;
};

// The local time, taken apart and put together again. `month` and `day` count from 1, `yday`
// from 1, `wday` from 1 for Sunday.
struct LocalDate {
    int year = 1970, month = 1, day = 1, hour = 0, min = 0, sec = 0, yday = 1, wday = 5;
    bool isdst = false;
    bool operator==(const LocalDate&) const = default;
};
LocalDate localDate(std::chrono::system_clock::time_point when);
std::chrono::system_clock::time_point fromLocalDate(const LocalDate& date);

}  // namespace ravoz
