"""A window of Safari's engine that WebKitWebDriver steers: as large as a phone, which WebKit's own test browser cannot
be, and with a readable console. Arguments: width, height, folder for console.txt and
the pages' storage."""

import sys

import gi

gi.require_version('Gtk', '3.0')
gi.require_version('WebKit2', '4.1')
from gi.repository import Gtk, WebKit2  # noqa: E402

width, height, folder = sys.argv[1:4]
iphone = (
    'Mozilla/5.0 (iPhone; CPU iPhone OS 18_6 like Mac OS X) AppleWebKit/605.1.15 (KHTML, like Gecko) '
    'Version/18.6 Mobile/15E148 Safari/604.1'
)


def open_view(_session):
    settings = WebKit2.Settings(user_agent=iphone, enable_write_console_messages_to_stdout=True, enable_webgl=True)
    view = WebKit2.WebView(web_context=context, is_controlled_by_automation=True, settings=settings)
    window = Gtk.Window(default_width=int(width), default_height=int(height), decorated=False)
    window.add(view)
    window.connect('destroy', Gtk.main_quit)
    window.show_all()
    return view


def start_session(_context, session):
    session.set_application_info(WebKit2.ApplicationInfo())
    session.connect('create-web-view', open_view)


# A private window would write no console.
storage = WebKit2.WebsiteDataManager(base_data_directory=folder, base_cache_directory=folder)
context = WebKit2.WebContext(website_data_manager=storage)
context.set_automation_allowed(True)
context.connect('automation-started', start_session)
Gtk.main()
