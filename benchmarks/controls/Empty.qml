import QtQuick

Window { width: 1280; height: 820 }
