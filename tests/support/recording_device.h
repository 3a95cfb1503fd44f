#pragma once

#include "services/native_layer.h"

#include <map>

namespace quest::test {

/// Stands in for the native layer of a phone: notes what it is asked, and answers as it is told.
struct RecordingDevice {
    RecordingDevice() {
        DeviceObject& device = DeviceObject::getInstance();
        device.callText = [this](auto command, auto... slots) {
            note(command, slots...);
            return texts[std::string(command)];
        };
        device.callNumber = [this](auto command, auto... slots) {
            note(command, slots...);
            return numbers[std::string(command)];
        };
        device.speechRecognize = [this](const Value& first, std::string_view data, double length) {
            asked.push_back("recognize " + toText(first) + " " + std::string(data) + " " + toText(length));
        };
    }

    /// What was asked since the last call, such as "webcam(photo/, 3, 0, photo.jpg)".
    std::vector<std::string> taken() { return std::exchange(asked, {}); }

    std::map<std::string, std::string> texts;
    std::map<std::string, double> numbers;
    std::vector<std::string> asked;

private:
    void note(std::string_view command, std::string_view first_text, double first_number,
              double second_number, std::string_view second_text) {
        asked.push_back(std::string(command) + "(" + std::string(first_text) + ", " + toText(first_number) +
                        ", " + toText(second_number) + ", " + std::string(second_text) + ")");
    }
};

}
