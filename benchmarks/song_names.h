#pragma once
// Names of songs as a large collection has them: some words in every tenth title, most words rare, and all of them
// spelt alike, so that many words are a typing error away from each other.

#include <algorithm>
#include <array>
#include <cctype>
#include <cmath>
#include <random>
#include <string>
#include <unordered_set>
#include <utility>
#include <vector>

class SongNames
{
public:
    explicit SongNames(std::size_t vocabulary = 60'000)
    {
        std::unordered_set<std::string> known;
        for (std::size_t at = 0; at < common_words.size();) {
            const std::size_t end = std::min(common_words.find(' ', at), common_words.size());
            m_words.emplace_back(common_words.substr(at, end - at));
            known.insert(m_words.back());
            at = end + 1;
        }
        count_letters();
        while (m_words.size() < vocabulary)
            if (std::string word = invented_word(); word.size() > 1 && known.insert(word).second)
                m_words.push_back(std::move(word));
        double sum = 0;
        for (std::size_t i = 0; i < m_words.size(); ++i)
            m_frequencies.push_back(sum += std::pow(static_cast<double>(i) + 5, -0.9));
        for (int i = 0; i < 40'000; ++i)
            m_artists.push_back(phrase(1, 3));
    }

    /// Artist and title with " - " between them.
    std::string next()
    {
        const std::size_t artist = std::min(m_random() % m_artists.size(), m_random() % m_artists.size());
        return m_artists[artist] + " - " + phrase(1, 6);
    }

    /// With two letters swapped or one doubled, the errors that fast typing makes.
    std::string mistyped(std::string text)
    {
        while (true) {
            const std::size_t at = 1 + m_random() % (text.size() - 1);
            if (!std::isalpha(text[at]) || !std::isalpha(text[at - 1]) || text[at] == text[at - 1])
                continue;
            if (m_random() % 2)
                std::swap(text[at], text[at - 1]);
            else
                text.insert(at, 1, text[at]);
            return text;
        }
    }

private:
    static constexpr std::string_view common_words =
        "the you i love me my to a in of and on it be your all for is baby don what we night this heart no one up like "
        "time down girl way can world with never life let day good just man want little blue come back home when get "
        "rock away song go dance do right from if boy know black more are out here about so make crazy summer light "
        "sweet wild dream over tonight last moon river sun rain got live feel free lonely new old red fire eyes gone "
        "wonderful christmas forever better beautiful angel stay broken only young money big hey lady another still "
        "every stand heaven again road country nothing close high two lost tears kiss by hold wish sky give hot happy "
        "will people stop street train how dancing without take would walk tell easy could city sunshine golden silver "
        "roses mountain diamond highway soldier memories shadow whisper thunder lightning midnight morning evening "
        "september november brothers sisters orchestra experience brown green white smith walker carter parker turner";

    using Letters = std::array<int, 27>; // the last stands for the end of a word

    void count_letters()
    {
        m_followers.resize(27 * 27);
        for (const std::string &word : m_words) {
            std::size_t before = 26, last = 26;
            for (const char c : word + '{') {
                ++m_followers[before * 27 + last][static_cast<std::size_t>(c - 'a')];
                before = std::exchange(last, c - 'a');
            }
        }
    }
    std::string invented_word()
    {
        std::string word;
        for (std::size_t before = 26, last = 26; word.size() < 14;) {
            const Letters &letters = m_followers[before * 27 + last];
            int sum = 0;
            for (const int count : letters)
                sum += count;
            std::size_t letter = 0;
            if (sum == 0 || m_random() % 12 == 0)
                letter = m_random() % 26;
            else
                for (int rest = static_cast<int>(m_random() % static_cast<unsigned>(sum)); rest >= letters[letter];
                     ++letter)
                    rest -= letters[letter];
            if (letter == 26)
                break;
            word += static_cast<char>('a' + letter);
            before = std::exchange(last, letter);
        }
        return word;
    }
    std::string phrase(std::size_t least, std::size_t most)
    {
        std::string text;
        for (std::size_t count = least + m_random() % (most - least + 1); count > 0; --count) {
            const double place = std::uniform_real_distribution<>(0, m_frequencies.back())(m_random);
            const auto word = std::ranges::lower_bound(m_frequencies, place) - m_frequencies.begin();
            text.append(text.empty() ? "" : " ").append(m_words[static_cast<std::size_t>(word)]);
        }
        return text;
    }

    std::mt19937_64 m_random{42};
    std::vector<std::string> m_words, m_artists;
    std::vector<double> m_frequencies;
    std::vector<Letters> m_followers;
};
