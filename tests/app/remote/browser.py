"""Chromium the size of a phone, driven through WebDriver. It reaches nothing but 127.0.0.1."""
import base64
import json
import os
import re
import shutil
import subprocess
import tempfile
import time
import urllib.error
import urllib.request


class Browser:
    def __enter__(self):
        self.home = tempfile.mkdtemp()
        self.session = ""
        self.driver = subprocess.Popen(["chromedriver", "--port=0"], stdin=subprocess.DEVNULL, stdout=subprocess.PIPE,
                                       text=True, env={**os.environ, "HOME": self.home, "TMPDIR": self.home})
        try:
            started = next(filter(None, (re.search(r"successfully on port (\d+)", line) for line in self.driver.stdout)))
            self.address = f"http://127.0.0.1:{started[1]}/session"
            arguments = ["--headless", "--disable-background-networking", "--disable-dev-shm-usage",
                         "--host-resolver-rules=MAP * ~NOTFOUND, EXCLUDE 127.0.0.1"]
            if os.geteuid() == 0:
                arguments.append("--no-sandbox")
            options = {"args": arguments, "mobileEmulation": {"deviceMetrics": {"width": 360, "height": 740}}}
            self.session = "/" + self.send("", {"capabilities": {"alwaysMatch": {"goog:chromeOptions": options}}})["sessionId"]
        except BaseException:
            self.__exit__()
            raise
        return self

    def __exit__(self, *failure):
        try:
            if self.session:
                self.send("", method="DELETE")
        finally:
            self.driver.terminate()
            self.driver.wait()
            shutil.rmtree(self.home, ignore_errors=True)

    def send(self, path, body=None, method=None):
        data = None if body is None else json.dumps(body).encode()
        request = urllib.request.Request(self.address + self.session + path, data, method=method)
        try:
            with urllib.request.build_opener(urllib.request.ProxyHandler({})).open(request, timeout=120) as answer:
                return json.load(answer)["value"]
        except urllib.error.HTTPError as error:
            raise AssertionError(f"{path}: {json.load(error)['value']['message']}") from None

    def open(self, url):
        self.send("/url", {"url": url})

    def run(self, script):
        return self.send("/execute/sync", {"script": script, "args": []})

    def element(self, selector):
        return "/element/" + next(iter(self.send("/element", {"using": "css selector", "value": selector}).values()))

    def click(self, selector):
        self.send(self.element(selector) + "/click", {})

    def type(self, selector, text):
        field = self.element(selector)
        self.send(field + "/clear", {})
        self.send(field + "/value", {"text": text})

    def expect(self, expression, wanted=True):
        deadline = time.monotonic() + 30
        while (seen := self.run("return " + expression)) != wanted:
            assert time.monotonic() < deadline, f"{expression} is {seen!r}, not {wanted!r}"
            time.sleep(0.05)

    def reads(self, selector, text):
        self.expect(f"document.querySelector({json.dumps(selector)})?.textContent", text)

    def picture(self, path):
        with open(path, "wb") as file:
            file.write(base64.b64decode(self.send("/screenshot")))
