#pragma once
#include <cstddef>
#include <random>
#include <string>
#include <vector>

/// File names as a large collection has them: few very common words, many rare ones.
inline std::vector<std::string> sampleFileNames(std::size_t count)
{
    std::mt19937 random(11);
    std::vector<std::string> words;
    for (int i = 0; i < 40000; ++i) {
        std::string word;
        for (std::size_t letters = 2 + random() % 8; letters > 0; --letters)
            word += "etaoinshrdlucmfwypvbgkjqxz"[random() % (1 + random() % 26)];
        words.push_back(std::move(word));
    }
    const auto word = [&] {
        const double share = std::generate_canonical<double, 32>(random);
        return words[static_cast<std::size_t>(share * share * share * static_cast<double>(words.size() - 1))];
    };
    std::vector<std::string> names;
    names.reserve(count);
    for (std::size_t i = 0; i < count; ++i) {
        std::string name = "SC" + std::to_string(1000 + i / 15) + "-" + std::to_string(1 + i % 15) + " - " + word() +
                           ' ' + word() + " - " + word();
        for (std::size_t more = random() % 4; more > 0; --more)
            name += ' ' + word();
        names.push_back(name + ".mp3");
    }
    return names;
}
