/*
 * Converts between the system clock and the calendar of the local time zone. The fields are
 * shifted because std::tm counts years from 1900 and months and days of the week from 0.
 */
#include "engine/device.h"

#include <ctime>

namespace ravoz {

LocalDate localDate(std::chrono::system_clock::time_point when) {
    const std::time_t seconds = std::chrono::system_clock::to_time_t(when);
    std::tm parts{};
    localtime_r(&seconds, &parts);
    return {parts.tm_year + 1900, parts.tm_mon + 1,  parts.tm_mday,
            parts.tm_hour,        parts.tm_min,      parts.tm_sec,
            parts.tm_yday + 1,    parts.tm_wday + 1, parts.tm_isdst > 0};
}

// Reads only the date and time, not `yday`, `wday` or `isdst`. `mktime` carries what is too large:
// 32 January becomes 1 February.
std::chrono::system_clock::time_point fromLocalDate(const LocalDate& date) {
    std::tm parts{};
    parts.tm_year = date.year - 1900;
    parts.tm_mon = date.month - 1;
    parts.tm_mday = date.day;
    parts.tm_hour = date.hour;
    parts.tm_min = date.min;
    parts.tm_sec = date.sec;
    parts.tm_isdst = -1;  // the system knows whether summer time applies
    return std::chrono::system_clock::from_time_t(std::mktime(&parts));
}

}  // namespace ravoz
