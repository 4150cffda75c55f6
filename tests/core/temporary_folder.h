#pragma once
#include <filesystem>
#include <fstream>
#include <sstream>
#include <stdexcept>
#include <stdlib.h>
#include <string>

/// A folder for one test, gone with all its files at the end.
class TemporaryFolder
{
public:
    TemporaryFolder()
    {
        std::string name = std::filesystem::canonical(std::filesystem::temp_directory_path()) / "kest-test-XXXXXX";
        if (!mkdtemp(name.data()))
            throw std::runtime_error("no temporary folder");
        m_path = name;
    }
    ~TemporaryFolder()
    {
        std::error_code ignored;
        std::filesystem::remove_all(m_path, ignored);
    }
    TemporaryFolder(const TemporaryFolder &) = delete;
    TemporaryFolder &operator=(const TemporaryFolder &) = delete;

    const std::filesystem::path &path() const { return m_path; }
    const std::string &text() const { return m_path.native(); }
    operator std::string() const { return text(); }
    std::string operator/(const std::string &name) const { return text() + '/' + name; }

    void write(const std::string &name, const std::string &bytes) const
    {
        std::filesystem::create_directories((m_path / name).parent_path());
        std::ofstream(m_path / name, std::ios::binary) << bytes;
    }
    std::string read(const std::string &name) const
    {
        std::ostringstream bytes;
        bytes << std::ifstream(m_path / name, std::ios::binary).rdbuf();
        return bytes.str();
    }
    bool exists(const std::string &name) const { return std::filesystem::exists(m_path / name); }

private:
    std::filesystem::path m_path;
};
